import Constants from '../../../../framework/common/util/Constants.ts';
import pointerInUse from '../../../../framework/common/util/pointerInUse.ts';
import type { InteractionEvents } from '../../../../framework/interaction/events.ts';
import type InteractionService from '../../../../framework/interaction/InteractionService.ts';
import DataPointNodes from '../DataPointNodes.ts';
import SelectionUtil from '../SelectionUtil.ts';

type Release = InteractionEvents['lassoend'];

const { DATAPOINT, DATALABEL } = Constants.CSS.CLASS;

/** Selects what a lasso has covered, and shows the detail of that. A lasso never toggles points off. */
function selectCovered(targets: string[], release: Release, service: InteractionService): void {
  const isRange = Boolean(service.getStatus('rangeSelection'));
  const detail = { mode: 'actionMode', point: release.point, bLassoEnd: true } as const;

  if (isRange) {
    deselectOutside(targets, service);
  }
  if (isRange && targets.length === 0) {
    service.fireEvent('dispatchDataEvent', { targets, isSelected: true });
    service.fireEvent('showDetail', detail);
    return;
  }

  service.fireEvent('processSelection', {
    targets,
    deselectable: false,
    ctrlKeyPressed: release.ctrlKey,
  });
  const selected = service.getStatus('selectedDataPoints') ?? [];
  if (targets.length > 0 && selected.length > 0) {
    const target = takeHovered(release, service) ?? soleTarget(selected, service);
    service.fireEvent('showDetail', { ...detail, target });
  } else {
    service.fireEvent('hideDetail', { mode: 'actionMode' });
  }
}

/** A range selects what lies in it and nothing else, whatever the mode; all of that is reported anew. */
function deselectOutside(targets: readonly string[], service: InteractionService): void {
  const inside = new Set(targets);
  const outside = (service.getStatus('selectedDataPoints') ?? []).filter((id) => !inside.has(id));

  service.setStatus('selectedDataPoints', []);
  if (outside.length === 0) {
    return;
  }
  service.fireEvent('deselectDataPoint', {
    targets: DataPointNodes.getNodes(outside, service),
    isAnyOtherSelected: inside.size > 0,
  });
  service.fireEvent('dispatchDataEvent', { targets: outside, isSelected: false });
  if (inside.size === 0) {
    service.fireEvent('clearPlot', { isGray: false, rangeSelection: 'clear' });
  }
}

/** The data point on which, or on whose label, the gesture ends. A mouse now hovers over it. */
function takeHovered({ target }: Release, service: InteractionService): Element | undefined {
  const mark = target?.closest(`.${DATALABEL}, .${DATAPOINT}`);
  const node = mark?.classList.contains(DATALABEL)
    ? DataPointNodes.getDataPointByDataLabel(mark, service)
    : mark;

  if (node && !pointerInUse.isFinger()) {
    const former = service.getStatus('hoveringDataPoint');

    if (former && former !== node) {
      service.fireEvent('unhoverOnDataPoint', { targets: former });
    }
    service.setStatus('hoveringDataPoint', node);
  }
  return node ?? undefined;
}

/** The first selected point, where the selection is one point or one period. */
function soleTarget(selected: readonly string[], service: InteractionService): Element | undefined {
  const isSole =
    selected.length === 1 ||
    (service.getProperties().get('interaction.selectByTimeAxisGroup') &&
      SelectionUtil.getSelectedPeriods(service, selected).length === 1);

  return isSole ? DataPointNodes.getNodes(selected.slice(0, 1), service)[0] : undefined;
}

export default selectCovered;
