/*
 * Turns the data of a point into a column of lines, each a small row of label, separator and
 * value. It shares ChartContentUtil with the chart popover but asks for the form meant for a
 * tooltip. The column is created once, and each call of setContent replaces its lines.
 */
import { HBox } from '../../../../m/HBox.ts';
import { Label } from '../../../../m/Label.ts';
import { ObjectNumber } from '../../../../m/ObjectNumber.ts';
import { Text } from '../../../../m/Text.ts';
import { VBox } from '../../../../m/VBox.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import ChartContentUtil, { type ContentItem } from '../chartpopover/ChartContentUtil.ts';
import type { ContentData } from '../chartpopover/types.ts';

/** The fields of one data point, a line each: name, colon and value. */
export class ContentPanel extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.charttooltip.ContentPanel', {
      metadata: {
        library: 'kaw.viz',
        aggregations: { _lines: { type: 'kaw.m.VBox', multiple: false, visibility: 'hidden' } },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, panel: ContentPanel): void {
          rm.openStart('div', panel).class('viz-controls-chartTooltip-contentPanel').openEnd();
          rm.renderControl(panel.getAggregation('_lines')).close('div');
        },
      },
    });
  }

  constructor(...args: Arguments<ContentPanel>) {
    super(...args);
  }

  override init(): void {
    this.setAggregation('_lines', new VBox());
  }

  setContent(data: ContentData): void {
    // The old lines are destroyed rather than just removed, since new controls are made for each
    // call and nothing else would use them.
    const lines = this.getAggregation('_lines')!.destroyItems();

    ChartContentUtil.setContent('toolTip', data).items.forEach((item, index) => {
      // The spacing class goes on every line but the first, so it separates lines without adding
      // space at the top.
      lines.addItem(createLine(item).toggleStyleClass('kawZT5TooltipRowSpacing', index > 0));
    });
  }
}

export default ContentPanel;

/** Texts go through setters: as settings, those with braces would be read as bindings. */
function createLine({ name, value, unit, type }: ContentItem): HBox {
  const text = value ?? LangManager.get('IDS_ISNOVALUE');
  const shown =
    type === 'measure'
      ? new ObjectNumber().setNumber(text).setUnit(unit)
      : new Text().setText(text);

  return new HBox({
    items: [
      new Label().setText(name).addStyleClass('viz-controls-chartTooltip-label'),
      // the second line of a time has no name
      new Label({ text: name && ':' }).addStyleClass('viz-controls-chartTooltip-separator'),
      shown.addStyleClass(`viz-controls-chartTooltip-${type}-value`),
    ],
  });
}
