import sanitizeSVG from '../../../../base/security/sanitizeSVG.ts';

/** Shows the picture so that it fills its holder. Icons come from the host and from saved charts. */
function showSVG(holder: HTMLElement, markup: string | null | undefined): SVGSVGElement | null {
  holder.innerHTML = sanitizeSVG(markup ?? '');
  const svg = holder.querySelector('svg');
  if (svg && !svg.hasAttribute('viewBox')) {
    const { x, y, width, height } = svg.getBBox();
    svg.setAttribute('viewBox', `${x} ${y} ${width} ${height}`);
  }
  return svg;
}

export default showSVG;
