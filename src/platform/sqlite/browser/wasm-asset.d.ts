/** The bundler copies the file beside the page and gives its address. */
declare module '*.wasm' {
  const address: string;
  export default address;
}
