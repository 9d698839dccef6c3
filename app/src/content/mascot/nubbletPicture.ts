import { drawThread } from './drawThread';

/** The mascot as a complete SVG document. */
export const NUBBLET_SVG = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="30 45 240 220" role="img" aria-label="Nubblet"><style>
.rainbow-path{fill:none;stroke-linecap:round;stroke-linejoin:round}
.rainbow-highlight{opacity:.3}
.nubblet-eye-open{fill:#857d76}
.nubblet-eye-closed{display:none;fill:none;stroke:#857d76;stroke-width:7;stroke-linecap:round}
@media(prefers-color-scheme:dark){.nubblet-eye-open{fill:#f5eee6}.nubblet-eye-closed{stroke:#f5eee6}}
</style><g class="nubblet-body">${drawThread()}<circle class="nubblet-eye-open" cx="124" cy="158" r="6"/><circle class="nubblet-eye-open" cx="177" cy="158" r="6"/><path class="nubblet-eye-closed" d="M116 158q8 8 16 0M169 158q8 8 16 0"/></g></svg>`;

/** Only the thread, for an avatar with its own style and face. */
export const NUBBLET_BODY = `${NUBBLET_SVG.slice(
  NUBBLET_SVG.indexOf('</style>') + '</style>'.length,
  NUBBLET_SVG.indexOf('<circle class="nubblet-eye-open"'),
)}</g>`;
