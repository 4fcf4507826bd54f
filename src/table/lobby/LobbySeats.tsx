export { CardSeat } from './CardSeat';
export { TALK_GREEN } from './lobbyLooks';
export { cardSlots, roomSpots } from './seatGeometry';
export { Glow } from './seatParts';
export { VoiceSeat } from './VoiceSeat';
