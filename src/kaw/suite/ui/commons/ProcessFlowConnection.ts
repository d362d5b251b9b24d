/*
 * Collects the pieces of line that fall into one cell and the labels that belong there, for its
 * renderer to draw. The data is gathered piece by piece and merged into one line record when asked
 * for. Of the labels, one at most is shown, and the keys reach it only while labels are shown and
 * it is enabled.
 */
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { ProcessFlowConnectionLabel } from './ProcessFlowConnectionLabel.ts';
import ProcessFlowConnectionRenderer from './ProcessFlowConnectionRenderer.ts';
import lineRecord, { type ConnectionData, type LineRecord } from './processflow/lineRecord.ts';
import getText from './util/getText.ts';
import './library.ts';

/**
 * A higher weight is graver and wins the place on the line.
 */
const WEIGHTS = { Neutral: 1, Positive: 2, Critical: 3, Negative: 4 };

/** All lines of a process flow that cross one cell, with the label that stands there. */
export class ProcessFlowConnection extends Control {
  static {
    declareClass(this, 'kaw.suite.ui.commons.ProcessFlowConnection', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          zoomLevel: {
            type: 'kaw.suite.ui.commons.ProcessFlowZoomLevel',
            group: 'Misc',
            defaultValue: 'Two',
          },
        },
        aggregations: {
          _labels: {
            type: 'kaw.suite.ui.commons.ProcessFlowConnectionLabel',
            multiple: true,
            visibility: 'hidden',
          },
        },
      },
      renderer: ProcessFlowConnectionRenderer,
    });
  }

  /**
   * Only ever added to. A new layout works with new connections, as the flow destroys the old ones
   * before it renders.
   */
  declare _data: ConnectionData[];
  declare _showsLabels: boolean;

  constructor(...args: Arguments<ProcessFlowConnection>) {
    super(...args);
  }

  override init(): void {
    this._data = [];
    this._showsLabels = false;
  }

  addConnectionData(data: ConnectionData): void {
    this._data.push(data);
  }

  _traverseConnectionData(): LineRecord {
    return lineRecord.create(this._data);
  }

  _getAriaText(line: LineRecord): string {
    // Anything that is neither purely horizontal nor purely vertical is called a branch. An arrow
    // adds the text for an end.
    const kind = lineRecord.isHorizontal(line)
      ? 'HORIZONTAL_LINE'
      : lineRecord.isVertical(line)
        ? 'VERTICAL_LINE'
        : 'BRANCH';
    const end = line.arrow ? ` ${getText('PF_CONNECTION_ENDS')}` : '';
    return getText(`PF_CONNECTION_${kind}`) + end;
  }

  _getLabels(): ProcessFlowConnectionLabel[] {
    return this.getAggregation('_labels') ?? [];
  }

  /** The gravest, then the most important, then the first. */
  _getVisibleLabel(): ProcessFlowConnectionLabel | undefined {
    const rankOf = (label: ProcessFlowConnectionLabel) => WEIGHTS[label.getState()];
    // The priority counts only between equal states: "Critical" with priority 0 beats "Positive"
    // with priority 9, as 3 is more than 2. Equal labels keep their order because the sort is
    // stable, and without labels the result is undefined.
    return this._getLabels().toSorted(
      (a, b) => rankOf(b) - rankOf(a) || b.getPriority() - a.getPriority(),
    )[0];
  }

  /** The label that keys lead to. */
  _getReachableLabel(): ProcessFlowConnectionLabel | undefined {
    const label = this._showsLabels ? this._getVisibleLabel() : undefined;
    return label?.getEnabled() ? label : undefined;
  }

  _setShowLabels(showsLabels: boolean): void {
    this._showsLabels = showsLabels;
  }

  _getShowLabels(): boolean {
    return this._showsLabels;
  }
}
export default ProcessFlowConnection;
