import type { CheckBox } from '../../../../m/CheckBox.ts';
import { declareClass } from '../../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../../ui/base/declared.ts';
import RenderState from '../../../../ui/core/rendering/RenderState.ts';
import library, { type HeaderCheckboxState } from '../library.ts';
import ColorType, { type ColorAspect } from './ColorType.ts';
import htmlActionButton, { type HtmlActionButton } from './drawing/htmlActionButton.ts';
import semanticColor from './drawing/semanticColor.ts';
import styleAttribute from './drawing/styleAttribute.ts';
import type { Graph } from './Graph.ts';
import type { GraphElement } from './graph/places.ts';
import type { Status } from './Status.ts';
import { type Drawing, SvgBase } from './SvgBase.ts';
import Utils from './Utils.ts';

export interface StatusStyle {
  /** Declarations, or on request a whole style attribute. */
  style: string;
  class: string;
}

/** Changes of these need no new layout. */
const LOOKS = new Set(['status', 'altText', 'statusIcon', 'lineType']);
const FOCUS_CLASS = 'kawSuiteUiCommonsNetworkElementFocused';
const BUTTON_FOCUS_CLASS = 'kawSuiteUiCommonsNetworkActionButtonFocused';
const PLAIN_ASPECTS: ColorAspect[] = ['BorderWidth', 'BorderStyle'];

/** A node, a line or a group, as far as they are alike. */
export abstract class ElementBase extends SvgBase {
  static {
    declareClass(this, 'kaw.suite.ui.commons.networkgraph.ElementBase', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        abstract: true,
        properties: {
          title: { type: 'string', group: 'Appearance' },
          /** Shown in the tooltip; a node shows it as well. */
          description: { type: 'string', group: 'Appearance' },
        },
        aggregations: {
          attributes: {
            type: 'kaw.suite.ui.commons.networkgraph.ElementAttribute',
            multiple: true,
            singularName: 'attribute',
          },
        },
      },
      renderer: null,
    });
  }

  constructor(...args: Arguments<ElementBase>) {
    super(...args);
  }

  static ColorType = ColorType;

  // what was computed for the drawing
  declare _iWidth: number;
  declare _iHeight: number;

  // each kind of element has its own way of these

  abstract _render(options: Drawing): string;
  /** Binds the events of what was drawn, and shows the element's state there. */
  abstract _afterRendering(): void;
  _isBox?(): boolean;
  /** Groups can't be selected. */
  _isSelected(): boolean {
    return false;
  }

  _getHeaderCheckbox?(): CheckBox;
  /** What screen readers say about the element. */
  abstract _getAccessibilityLabel(graph?: Graph | null): string;

  /** Whether the element takes no part in the graph: it is neither laid out nor drawn. */
  _isIgnored(): boolean {
    return !this.getVisible();
  }

  /** Whether the graph flows from top to bottom or back. */
  _isTopBottom(): boolean {
    return ['TopBottom', 'BottomTop'].includes(this._getGraph()?.getOrientation() ?? '');
  }

  // focus

  _setFocus(hasFocus: boolean): void {
    this.getDomRef()?.classList.toggle(FOCUS_CLASS, hasFocus);
  }

  _hasFocus(): boolean {
    return Object.is(this._getGraph()?.getFocus()?.item, this);
  }

  /** Marks what was drawn anew, if the element or one of its buttons has the focus. */
  _showFocus(): void {
    if (this._hasFocus()) {
      this._getGraph()!._focus.restore();
    }
  }

  _setActionButtonFocus(button: Element, hasFocus: boolean): void {
    button.classList.toggle(BUTTON_FOCUS_CLASS, hasFocus);
  }

  // changes

  /** What concerns only the look of the element is drawn again by itself. */
  override setProperty(name: string, value: unknown, suppressInvalidate?: boolean): this {
    if (suppressInvalidate || !LOOKS.has(name)) {
      return super.setProperty(name, value, suppressInvalidate);
    }
    const before = this.getProperty(name);
    super.setProperty(name, value, true);
    if (this.getProperty(name) !== before) {
      super.invalidate();
      this._getGraph()?._legend.draw();
    }
    return this;
  }

  /** Any other change may need another size or place, so the whole graph is laid out again. */
  override invalidate(): void {
    const parent = this.getParent();
    if (parent && !parent.isInvalidateSuppressed()) {
      parent.invalidate(this);
    }
  }

  override onAfterRendering(): void {
    this._afterRenderingBase();
    this._showFocus();
  }

  /** Runs whenever the element was drawn, with the graph or by itself. */
  _afterRenderingBase(): void {
    this._afterRendering();
  }

  /** The element is up to date, and waits for no rendering of its own any more. */
  _removeFromInvalidatedControls(): void {
    this.bOutput = true;
    RenderState.settle(this);
  }

  // colours

  _getCustomStatus(status: string | null | undefined = this.getStatus()): Status | undefined {
    return status ? this._getGraph()?._oStatuses.get(status) : undefined;
  }

  _hasCustomStatus(status?: string): boolean {
    return !!this._getCustomStatus(status);
  }

  _isCustomStatusColor(aspect: ColorAspect): boolean {
    return !PLAIN_ASPECTS.includes(aspect);
  }

  _getStatusValue(aspect: ColorAspect): string {
    const value = this._getCustomStatus()?.getProperty(toPropertyName(aspect));
    return isPlainValue(value) ? value : '';
  }

  /** A semantic colour or a CSS colour, from the element's custom status; else the empty text. */
  _getColor(aspect: ColorAspect, status?: string): string {
    const custom = this._getCustomStatus(status);
    if (!custom || !aspect) {
      return '';
    }
    const isForFocus = aspect.includes('Focus');
    if (isForFocus && !custom.getUseFocusColorAsContentColor()) {
      return '';
    }
    const wanted = this._getAspectInState(aspect.replace('Focus', 'Content'));
    const color = custom.getProperty(`${toPropertyName(wanted)}Color`);
    return semanticColor.resolve(color as string | undefined);
  }

  _getAspectInState(aspect: string): string {
    if (!this._isSelected()) {
      return aspect;
    }
    if (aspect === 'HeaderContent') {
      return this._isBox?.() ? 'Content' : aspect;
    }
    return /^(Background|Border|Content)$/.test(aspect) ? `Selected${aspect}` : aspect;
  }

  /** From CSS properties to aspects. A semantic colour becomes a class, where fill or stroke takes one. */
  _getStatusStyle(aspects: Record<string, ColorAspect>, asAttribute = false): StatusStyle {
    const styles: string[] = [];
    const classes: string[] = [];

    for (const [property, aspect] of this._hasCustomStatus() ? Object.entries(aspects) : []) {
      const isColor = this._isCustomStatusColor(aspect);
      const value = isColor ? this._getColor(aspect) : this._getStatusValue(aspect);
      if (!semanticColor.isName(value)) {
        styles.push(value && `${property}:${value}`);
      } else if (property === 'fill' || property === 'stroke') {
        const prefix = property === 'fill' ? 'FILL' : 'STROKE';
        classes.push(`${Utils.SEMANTIC_CLASS_NAME[prefix]}${value} `);
      }
    }
    const style = styles.filter(Boolean).join(';');
    return { style: asAttribute ? styleAttribute.wrap(style) : style, class: classes.join('') };
  }

  // controls in the element

  /** A button of the page, which takes the graph's focus when it is pressed. */
  _appendActionButton(options: HtmlActionButton, $container: JQuery): void {
    const button = htmlActionButton(this, options);
    const { click, enable = true } = options;
    if (enable && click) {
      button.addEventListener('click', click);
      button.addEventListener('click', () =>
        this._getGraph()?.setFocus({ item: this as unknown as GraphElement, button }, true),
      );
    }
    $container.append(button);
  }

  /** The box is made when it is first seen. */
  _setHeaderCheckBoxState(state: HeaderCheckboxState): void {
    const { Checked, Hidden } = library.networkgraph.HeaderCheckboxState;
    if (state === Hidden) {
      (this.getAggregation('_checkBox') as CheckBox | null)?.setVisible(false);
    } else {
      this._getHeaderCheckbox?.()
        .setSelected(state === Checked)
        .setVisible(true);
    }
    // the box needs its room also while it isn't ticked
    const hasRoom = ![state, this.getProperty('headerCheckBoxState')].includes(Hidden);
    this.setProperty('headerCheckBoxState', state, hasRoom);
  }
}
export default ElementBase;

function toPropertyName(aspect: string): string {
  return aspect.charAt(0).toLowerCase() + aspect.slice(1);
}

/** Nothing that could end a declaration. */
function isPlainValue(value: unknown): value is string {
  return typeof value === 'string' && /^[\w.%-]+$/.test(value);
}
