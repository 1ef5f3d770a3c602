/** Whether the title has the upright painting, and its buttons one above the other. */
export const standsUpright = ({ clientWidth, clientHeight }: HTMLElement): boolean => clientWidth < 0.96 * clientHeight;
