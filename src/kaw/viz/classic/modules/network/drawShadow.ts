import type NodeSelection from '../../svg/NodeSelection.ts';

/** A filter that lifts what it is applied to off the ground. The plot has one, or none. */
function drawShadow(plot: NodeSelection, id: string, isOn: boolean): void {
  const defs = plot.selectAll(':scope > defs').data(isOn ? [null] : []);
  defs.exit().remove();

  const filter = defs.enter().append('defs').append('filter', {
    id,
    filterUnits: 'objectBoundingBox',
    x: '-6',
    y: '-6',
    width: '12',
    height: '12',
  });
  filter.append('feGaussianBlur', {
    in: 'SourceAlpha',
    stdDeviation: '2',
    result: 'offsetBlur',
  });
  const layers = filter.append('feMerge');
  layers.append('feMergeNode', { in: 'offsetBlur' });
  layers.append('feMergeNode', { in: 'SourceGraphic' });
}

export default drawShadow;
