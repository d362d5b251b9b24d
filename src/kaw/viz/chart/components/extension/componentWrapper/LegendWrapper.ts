/*
 * Routes an extension chart's calls on the legend group to the legend inside it: properties go
 * through a proxy for 'legend', data to the group's child of that name.
 */
import Constants from '../../../../framework/extension/Constants.ts';
import type BaseComponent from '../../BaseComponent.ts';
import ExtensionColorLegend, { type RawLegendData } from '../../legend/ExtensionColorLegend.ts';
import BaseWrapper, { type EventSource } from './BaseWrapper.ts';

/** The colour legend in a chart's legend group, as an extension chart sees it. */
export class LegendWrapper extends BaseWrapper {
  readonly name = Constants.ModuleName.legend;

  constructor(group: BaseComponent, source: EventSource) {
    super(group, source, group._properties.origin.proxy('legend'));
  }

  override setData(data: RawLegendData): void {
    const legend = this._component.getChild('legend')?.module;

    // Data is silently dropped if the child is absent or of another class.
    if (legend instanceof ExtensionColorLegend) {
      legend.setData(data, true);
    }
  }

  override supportedEvent(): string[] {
    return [...ExtensionColorLegend.EVENTS];
  }
}

export default LegendWrapper;
