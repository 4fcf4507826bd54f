/** Further than on the rack: a press on a pile is nearly always meant as a tap. */
export const DRAG_SLOP = 10;
export const TAP_RADIUS = 36;

export const isDragMove = (dx: number, dy: number): boolean => Math.hypot(dx, dy) > DRAG_SLOP;

/** A drop that nothing took and that ended near its start was a clumsy tap. */
export const missedDropIsTap = (dx: number, dy: number): boolean => Math.hypot(dx, dy) < TAP_RADIUS;
