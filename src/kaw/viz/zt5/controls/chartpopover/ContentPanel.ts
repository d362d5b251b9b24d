/*
 * Shows the data of one selected point as a form of names and values, with a marker and a
 * dimension text beside it. The controls are built once in init and reused: setContentData empties
 * the form, fills it with rows from ChartContentUtil, then updates the marker and the dimension
 * text. The owner has to set showLine before it passes the data, because the marker is worked out
 * during that call. Afterwards isMultiSelected tells the owner whether the last data had rows, and
 * so whether the panel is worth showing.
 */
import { Label } from '../../../../m/Label.ts';
import { ObjectNumber } from '../../../../m/ObjectNumber.ts';
import { Text } from '../../../../m/Text.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import { SimpleForm } from '../../../../ui/layout/form/SimpleForm.ts';
import { Grid } from '../../../../ui/layout/Grid.ts';
import { GridData } from '../../../../ui/layout/GridData.ts';
import LangManager from '../../../framework/common/lang/LangManager.ts';
import ChartContentUtil, { type ContentItem } from './ChartContentUtil.ts';
import popoverClass from './popoverClass.ts';
import { ShapeMarker } from './ShapeMarker.ts';
import type { ContentData } from './types.ts';

/**
 * Twelve of the twelve grid columns at each size, so a control with this layout has a line to
 * itself.
 */
const WHOLE_LINE = { spanL: 12, spanM: 12, spanS: 12 };

/** One data point: its marker, its members, and a row for each value. */
export class ContentPanel extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.chartpopover.ContentPanel', {
      metadata: {
        library: 'kaw.viz',
        properties: { showLine: { type: 'boolean', defaultValue: true } },
        aggregations: {
          _parts: { type: 'kaw.ui.core.Control', multiple: true, visibility: 'hidden' },
        },
      },
      renderer: { apiVersion: 2, render },
    });
  }

  declare _marker: ShapeMarker;
  declare _dimensionLabel: Text;
  declare _form: SimpleForm;
  /**
   * Rows in the latest data, which may be fewer than the form still shows; 0 means that no single
   * point is meant.
   */
  declare _rowCount: number;

  constructor(...args: Arguments<ContentPanel>) {
    super(...args);
  }

  override init(): void {
    this._rowCount = 0;
    this._marker = new ShapeMarker(this.getId('vizShapeMarker'));
    this._dimensionLabel = new Text(this.getId('vizDimensionLabel'));
    this._form = new SimpleForm({
      editable: false,
      maxContainerCols: 2,
      labelSpanL: 6,
      labelSpanM: 6,
      labelSpanS: 6,
      columnsL: 2,
      columnsM: 2,
    });
    const grid = new Grid({
      defaultSpan: 'L12 M12 S12',
      content: [this._dimensionLabel.addStyleClass(popoverClass('dimension-label')), this._form],
    });

    // The parts are rendered in the order in which they are added, so the marker comes before the
    // text and the form.
    this.addAggregation('_parts', this._marker.addStyleClass(popoverClass('dimension-marker')));
    this.addAggregation('_parts', grid.addStyleClass(popoverClass('Vlt')));
  }

  /** Data without rows leaves what is shown, but makes it count for nothing. */
  setContentData(data: ContentData): void {
    // Counted before the early return, as isMultiSelected relies on it even where nothing else
    // changes. An empty array counts 0 as well, but goes on and clears the form.
    this._rowCount = data.val?.length ?? 0;
    if (!data.val) {
      return;
    }
    const { items, dims, isLongMode } = ChartContentUtil.setContent('popover', data);
    const createRow = isLongMode ? createLongRow : createShortRow;
    // The form outlives its data, so the span is set in both cases; otherwise a short row after a
    // long one would keep the span of 12.
    const form = this._form.destroyContent().setLabelSpanS(isLongMode ? 12 : 6);

    for (const control of items.flatMap((item) => createRow(item, !!data.isTimeSeries))) {
      form.addContent(control);
    }
    // Has to come before the style classes below, which ask the marker whether it now lies on a
    // line.
    this._updateMarker(data);
    this._dimensionLabel.setText(dims).setVisible(!!dims);
    form.toggleStyleClass(popoverClass('measure-simpleForm'), this._marker._isShowWithLine());
    form.toggleStyleClass(popoverClass('measure-simpleForm-withoutDimensionLabel'), !dims);
  }

  isMultiSelected(): boolean {
    return this._rowCount === 0;
  }

  /** No marker stands for several measures of a period, nor for a point of several colours. */
  _updateMarker(data: ContentData): void {
    const { color, stroke } = data;
    const measures = data.val?.filter(({ type }) => type === 'Measure') ?? [];
    // With selectByTimeAxisGroup, two measures make a group and lose the marker, while a single
    // one keeps it.
    const isGroup = data.selectByTimeAxisGroup && measures.length > 1;
    const marker = this._marker.setPattern(data.pattern);

    // A missing colour ends here too, not just a record of colours.
    if (isGroup || typeof color !== 'string') {
      // Without a type the marker draws nothing, and without showWithLine the form loses its class
      // for the line.
      marker.setType(null).setShowWithLine(null);
      return;
    }
    // The marker is sized to fill the label's left margin: "16px" gives 16. Before the first
    // rendering there is no node to measure, and a margin of 0 gives no size, so the marker keeps
    // the one it has.
    const label = this._dimensionLabel.getDomRef();
    const room = label && Number.parseFloat(getComputedStyle(label).marginLeft);
    if (room) {
      marker.setMarkerSize(room);
    }
    marker.setColor(color).setType(data.shape ?? 'square');
    // Only the type "line" has an effect here; the marker ignores others and stands alone.
    marker.setShowWithLine(this.getShowLine() ? data.type : null).setLineInfo(data.lineInfo);
    marker.setStroke(stroke?.visible ? stroke : null);
  }
}

export default ContentPanel;

function render(rm: RendererInterface, panel: ContentPanel): void {
  // The tabindex of -1 lets code focus the panel but keeps it out of the tab order. The popover
  // takes its first content as initial focus, which is often this panel.
  rm.openStart('div', panel).class(popoverClass('contentPanel')).attr('tabindex', -1);
  rm.attr('aria-labelledby', `${panel._dimensionLabel.getId()} ${panel._form.getId()}`).openEnd();
  for (const part of panel.getAggregation('_parts', [])) {
    rm.renderControl(part);
  }
  rm.close('div');
}

/**
 * Gives a label and its number, which the form sets side by side. A null value with a unit shows
 * the text for no value and drops the unit.
 */
function createShortRow({ name, value, unit }: ContentItem, isTimeSeries: boolean): Control[] {
  const label = new Label().setText(name);
  const number = new ObjectNumber({ textAlign: 'End' })
    .setNumber(value ?? LangManager.get('IDS_ISNOVALUE'))
    .setUnit(value === null ? '' : unit)
    .toggleStyleClass(popoverClass('timeDayValue'), isTimeSeries && !name);

  return [
    label.addStyleClass(popoverClass('measure-labels', 'measure-name')),
    number.addStyleClass(popoverClass('measure-labels', 'measure-value')),
  ];
}

/**
 * Puts the name on a line above its value, both aligned to the start. An item without a name gives
 * the number alone.
 */
function createLongRow({ name, value, unit }: ContentItem, isTimeSeries: boolean): Control[] {
  const classOf = (part: string) =>
    popoverClass('measure-labels', `measure-labels-wrapper-${part}`);
  const number = new ObjectNumber({ textAlign: 'Begin' })
    .setNumber(value)
    .setUnit(unit)
    .addStyleClass(classOf('value'))
    .toggleStyleClass(popoverClass('timeDayDimValue'), isTimeSeries && !name);

  const parts = name ? [new Text().setText(name).addStyleClass(classOf('name')), number] : [number];

  // without labels the form would put them all into one line
  return parts.map((part) => part.setLayoutData(new GridData(WHOLE_LINE)));
}
