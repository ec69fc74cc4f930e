/** Placeholders for images and figures that have no file yet, in the style of the game's other images. */

/** Color of the outlines, as in the game's other images. */
const INK_COLOR = "#4A2718";

/** Draws a question mark on a tile, as a placeholder for a missing image. */
export function createMissingImageSvg(width = 100, height = 100): string {
  const size = Math.min(width, height);
  const x = (width - size) / 2;
  const y = (height - size) / 2;
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">
<g transform="translate(${x} ${y}) scale(${size / 100})" stroke-linejoin="round" stroke-linecap="round">
<rect x="5" y="5" width="90" height="90" rx="23" fill="#B9A996"/>
<rect x="5" y="5" width="90" height="82" rx="23" fill="#E2D8C9"/>
<path d="M20 24C22 18 27 15 34 15" fill="none" stroke="#fff" stroke-width="6"/>
<rect x="5" y="5" width="90" height="90" rx="23" fill="none" stroke="${INK_COLOR}" stroke-width="6"/>
<path d="M37 40C37 24 64 24 64 41C64 52 51 51 51 62M51 75L51 75.1" fill="none" stroke="${INK_COLOR}" stroke-width="19"/>
<path d="M37 40C37 24 64 24 64 41C64 52 51 51 51 62M51 75L51 75.1" fill="none" stroke="#fff" stroke-width="9"/>
</g></svg>`;
}

const foot = (x: number) =>
  `<path transform="translate(${x} -2)" d="M-17 0C-19 -13 -9 -19 2 -19C14 -19 22 -11 21 -1C20 4 -16 5 -17 0Z" fill="#238B7E" stroke="${INK_COLOR}" stroke-width="6"/>`;

const BODY_PATH =
  "M0 -126C39 -126 68 -96 68 -57C68 -23 42 -8 0 -8C-42 -8 -68 -23 -68 -57C-68 -96 -39 -126 0 -126Z";

const face = (id: string, joint: string, art: string, isHidden = true) =>
  `<g id="${id}" data-joint="${joint}" data-parent="body"${isHidden ? ' display="none"' : ""}>${art}</g>`;

const lines = (d: string) => `<path d="${d}" fill="none" stroke="#3B1D12" stroke-width="6.5"/>`;

const OPEN_EYES_SVG = [-17, 36]
  .map(
    (x) => `<ellipse cx="${x}" cy="-64" rx="12" ry="16" fill="#3B1D12"/>
<ellipse cx="${x - 2.6}" cy="-70" rx="6" ry="6" fill="#fff"/>`,
  )
  .join("");

const mouth = (d: string) => `<path d="${d}" fill="#8E2B2B" stroke="#3B1D12" stroke-width="4.5"/>`;

/** A gloop without hat and name, as a placeholder for a missing figure. */
export const PLAIN_GLOOP_SVG = `<svg xmlns="http://www.w3.org/2000/svg" width="180" height="150" viewBox="-90 -134 180 150" stroke-linejoin="round" stroke-linecap="round" data-animations="stand run attack hitted die">
<g id="shadow" data-joint="0,0"><ellipse cx="0" cy="-1" rx="66" ry="13" fill="${INK_COLOR}" opacity=".2"/></g>
<g id="foot_back" data-joint="-27,-2">${foot(-27)}</g>
<g id="foot_front" data-joint="29,-2">${foot(29)}</g>
<g id="body" data-joint="0,-8"><path d="${BODY_PATH}" fill="#2AA192"/>
<path d="M0 -126C39 -126 68 -96 68 -57C67 -37 42 -25 0 -25C-42 -25 -67 -37 -68 -57C-68 -96 -39 -126 0 -126Z" fill="#4FD3BE"/>
<path d="M-47 -80C-43 -93 -34 -103 -22 -109" fill="none" stroke="#fff" stroke-width="9"/>
<path d="${BODY_PATH}" fill="none" stroke="${INK_COLOR}" stroke-width="7"/></g>
<g id="cheeks" data-joint="8,-45" data-parent="body"><ellipse cx="-36" cy="-45" rx="10.5" ry="6.8" fill="#FF6F7F"/><ellipse cx="52" cy="-45" rx="8.5" ry="6.8" fill="#FF6F7F"/></g>
${face("eyes", "9.5,-64", OPEN_EYES_SVG, false)}
${face("eyes_blink", "9.5,-64", lines("M-28 -62Q-17 -53 -6 -62M26 -62Q36 -53 46 -62"))}
${face("eyes_fierce", "9.5,-64", OPEN_EYES_SVG + lines("M-31 -85L-8 -77M49 -85L28 -77"))}
${face("eyes_hurt", "9.5,-64", lines("M-27 -74L-10 -64L-27 -54M46 -74L29 -64L46 -54"))}
${face("eyes_out", "9.5,-64", lines("M-26 -72L-9 -55M-9 -72L-26 -55M28 -72L45 -55M45 -72L28 -55"))}
${face("mouth", "9.5,-43", mouth("M-1 -51C5 -48 14 -48 20 -51C21 -41 17 -35 9.5 -35C2 -35 -2 -41 -1 -51Z"), false)}
${face("mouth_shout", "9.5,-43", mouth("M-5 -50C3 -54 16 -54 24 -50C28 -36 21 -25 9.5 -25C-2 -25 -9 -36 -5 -50Z"))}
${face("mouth_ouch", "9.5,-43", mouth("M0 -42C2 -50 17 -50 19 -42C17 -36 2 -36 0 -42Z"))}
<g id="hand" data-joint="70,-33" data-parent="body"><circle cx="70" cy="-33" r="13" fill="#4FD3BE" stroke="${INK_COLOR}" stroke-width="6"/></g>
</svg>`;
