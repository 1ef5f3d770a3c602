// Style sheets are imported where they belong; the build gathers them. Imported as text they come with their room, which then
// wears them.
declare module '*.css' {
  const styles: string;
  export default styles;
}
