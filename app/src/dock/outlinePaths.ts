/** The outline of an element of this size, without the side at the edge of the screen. */
type PathBuilder = (width: number, height: number) => string;

/** The outline of the open island, with concave corners at the top. */
export const islandOpenOutlinePath: PathBuilder = (width, height) =>
  `M${width} 0${islandSides(width, height)}`;

const islandSides: PathBuilder = (width, height) => {
  const shoulder = Math.min(6, height / 2, width / 4);
  const corner = Math.min(12, height - shoulder, (width - 2 * shoulder) / 2);
  const right = width - shoulder;
  return [
    `Q${right} 0 ${right} ${shoulder}V${height - corner}`,
    `Q${right} ${height} ${right - corner} ${height}H${shoulder + corner}`,
    `Q${shoulder} ${height} ${shoulder} ${height - corner}V${shoulder}`,
    `Q${shoulder} 0 0 0`,
  ].join('');
};

/** The outline of the handle. Drawn for the right edge. */
export const sideHandleOutlinePath: PathBuilder = (width, height) => {
  const corner = Math.max(1, Math.min(6, width - 1, height / 2 - 1));
  const bottom = height - 1;
  return `M${width} 1H${corner}Q1 1 1 ${corner}V${height - corner}Q1 ${bottom} ${corner} ${bottom}H${width}`;
};

export const topReceiverOutlinePath: PathBuilder = (width, height) => {
  const right = Math.max(1, width - 1);
  const bottom = Math.max(1, height - 1);
  const corner = Math.max(0, Math.min(11, (right - 1) / 2, bottom));
  return [
    `M${right} 0V${bottom - corner}Q${right} ${bottom} ${right - corner} ${bottom}`,
    `H${1 + corner}Q1 ${bottom} 1 ${bottom - corner}V0`,
  ].join('');
};
