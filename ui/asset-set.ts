/** Pictures that differ by a number alone, such as a car from all sides, are made together: one hash serves them all. */
export const setOf = (path: string): string => path.replace(/\d+/g, '');
