/** The application's logo, by which the user drags the dock. */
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
