/** Small pictures that the build writes into the script itself, as data addresses. */
declare module '*.webp' {
  const url: string;
  export default url;
}
