// Style sheets are imported where they belong; the build gathers them.
declare module '*.css';
