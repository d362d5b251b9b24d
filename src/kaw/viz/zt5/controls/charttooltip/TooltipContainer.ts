import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import { Control } from '../../../../ui/core/Control.ts';
import type { RendererInterface } from '../../../../ui/core/rendering/RendererInterface.ts';
import Parameters from '../../../../ui/core/theming/Parameters.ts';
import display from '../../../chart/behavior/config/tooltip/displaySettings.ts';
import { Selection } from '../../../framework/common/svg/Selection.ts';
import type { ContentData } from '../chartpopover/types.ts';
import { ContentPanel } from './ContentPanel.ts';

const CLASS = 'viz-controls-chartTooltip';

/** The box of a chart control's tooltip. It looks like the one that a chart draws itself. */
export class TooltipContainer extends Control {
  static {
    declareClass(this, 'kaw.viz.zt5.controls.charttooltip.TooltipContainer', {
      metadata: {
        library: 'kaw.viz',
        aggregations: {
          _panel: {
            type: 'kaw.viz.zt5.controls.charttooltip.ContentPanel',
            multiple: false,
            visibility: 'hidden',
          },
        },
      },
      renderer: {
        apiVersion: 2,
        render(rm: RendererInterface, container: TooltipContainer): void {
          rm.openStart('div', container).class(CLASS).attr('role', 'tooltip').openEnd();
          rm.renderControl(container.getAggregation('_panel')).close('div');
        },
      },
    });
  }

  constructor(...args: Arguments<TooltipContainer>) {
    super(...args);
  }

  override init(): void {
    this.setAggregation('_panel', new ContentPanel());
  }

  /** The data has been formatted. */
  setContent(data: ContentData): void {
    this.getAggregation('_panel')!.setContent(data);
    this.invalidate();
  }

  /** No style sheet comes with the controls of the lines, so they get their look here. */
  override onAfterRendering(): void {
    const root = new Selection(this.getDomRef()!).styles(boxStyle());

    for (const [selector, style] of Object.entries(partStyles())) {
      for (const part of root.selectAll(selector)) {
        part.styles(style);
      }
    }
  }
}

export default TooltipContainer;

function colorOf(part: 'Background' | 'Border' | 'Label' | 'Value'): string | undefined {
  return Parameters.get(`kawUiChartTooltip${part}Color`);
}

function boxStyle() {
  return {
    width: 'max-content',
    'max-width': `${display.textWidth.max}px`,
    padding: `${display.padding.y}px ${display.padding.x}px`,
    'border-style': 'solid',
    'border-width': `${display.borderWidth}px`,
    'border-color': colorOf('Border'),
    'border-radius': `${display.borderRadius}px`,
    'box-shadow': display.boxShadow,
    'background-color': colorOf('Background'),
    color: colorOf('Label'),
    'font-family': display.fontFamily,
    'font-size': `${display.fontSize}px`,
    'line-height': `${display.lineHeight}px`,
    'overflow-wrap': 'anywhere',
    'pointer-events': 'none',
  };
}

function partStyles() {
  const value = { color: colorOf('Value'), 'text-align': 'end' };

  return {
    '.kawMHBox': { display: 'flex' },
    '.kawMHBox > :last-child': {
      flex: 'auto',
      'padding-inline-start': `${display.columnGap}px`,
      ...value,
    },
    '.kawZT5TooltipRowSpacing': { 'margin-top': `${display.rowGap}px` },
    [`.${CLASS}-measure-value`]: { 'font-weight': 'bold', 'white-space': 'nowrap', ...value },
    '.kawMObjectNumberUnit:not(:empty)': { 'margin-inline-start': '0.3em' },
    '.kawUiPseudoInvisibleText': { display: 'none' },
  };
}
