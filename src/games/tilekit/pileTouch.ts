/**
 * Movement after which a finger drags a tile from a pile. It is larger than on the rack, because a press on a pile is
 * nearly always meant as a tap.
 */
export const DRAG_SLOP = 10;
export const TAP_RADIUS = 36;

export const isDragMove = (dx: number, dy: number): boolean => Math.hypot(dx, dy) > DRAG_SLOP;

/** Whether a drop that hit no target was so close to the start of the drag that the player meant a tap. */
export const missedDropIsTap = (dx: number, dy: number): boolean => Math.hypot(dx, dy) < TAP_RADIUS;
