/** The application's own icon, by which the dock is taken and moved. */
export function EdgeBrandIcon() {
  return (
    <img
      src="./icon128.png"
      alt=""
      width="128"
      height="128"
      decoding="sync"
      draggable={false}
      className="edge-brand-icon"
    />
  );
}
