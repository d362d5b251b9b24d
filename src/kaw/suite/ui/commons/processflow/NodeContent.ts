/*
 * Builds the icons and texts that a process flow node shows, fitted to its state and zoom level.
 * The public methods work out source, text, line limit and style classes, then hand them to a
 * shared helper for icons or for texts. Both helpers end in one last step that adds the classes,
 * remembers the control by its id and makes the node its parent. What is remembered is destroyed
 * together, which has to happen before the same controls are built again.
 */
import Localization from '../../../../base/i18n/Localization.ts';
import { Text } from '../../../../m/Text.ts';
import type { Control } from '../../../../ui/core/Control.ts';
import { Icon } from '../../../../ui/core/Icon.ts';
import IconPool from '../../../../ui/core/IconPool.ts';
import type { ProcessFlowNode } from '../ProcessFlowNode.ts';
import zoomClass from './zoomClass.ts';

const CLASS = 'kawSuiteUiCommonsProcessFlowNode';
const PART = `${CLASS}3`;

/**
 * Planned has no entry, so its icon is created with an undefined source.
 */
const ICONS: Readonly<Record<string, string>> = {
  Positive: 'kaw-icon://message-success',
  Negative: 'kaw-icon://message-error',
  Critical: 'kaw-icon://message-warning',
  Neutral: 'kaw-icon://process',
  PlannedNegative: 'kaw-icon://message-error',
};

const TEXT_CLASSES: Readonly<Record<string, string>> = {
  Positive: `${PART}StatePositive`,
  Negative: `${CLASS}StateNegative`,
  Critical: `${PART}StateCritical`,
  Neutral: `${PART}StateNeutral`,
  Planned: `${PART}StatePlanned`,
  PlannedNegative: `${PART}StatePlanned`,
};

/** The controls inside a node. Each rendering makes them anew, with the same ids. */
export class NodeContent {
  private readonly _node: ProcessFlowNode;
  /**
   * Holds one control for each id. Building the same one twice without destroy() in between would
   * replace the entry, and destroy() could no longer reach the first.
   */
  private readonly _controls = new Map<string, Control>();

  constructor(node: ProcessFlowNode) {
    this._node = node;
  }

  destroy(): void {
    for (const control of this._controls.values()) {
      control.destroy();
    }
    this._controls.clear();
  }

  foldedCorner(): Icon {
    const src = IconPool.getIconURI('context-menu', 'trovel');
    return this._icon('corner-icon', { src, visible: true }, [
      this._pointerClass(),
      zoomClass(`${CLASS}1`, this._level),
      `${CLASS}1`,
    ]);
  }

  title(): Text {
    const isShort = this._level === 'Three';
    // Level Three prefers the abbreviation, but an empty one falls back to the full title.
    const text = (isShort && this._node.getTitleAbbreviation()) || this._node.getTitle();
    // Without a zoom level the limit is 0. Level Four also comes out as 3 here, but _text() hides
    // the title then and sets 0.
    const maxLines = this._level === undefined ? 0 : isShort ? 2 : 3;
    return this._text('nodeid-anchor-title', text, { maxLines, part: 'Title' });
  }

  stateIcon(): Icon {
    const isRtl = Localization.getRTL();
    // Levels One and Two put the icon on the side where reading starts, Three and Four in the
    // center. Without a level there is no side class.
    const side = this._isLarge() ? (isRtl ? 'Right' : 'Left') : this._level && 'Center';
    return this._icon('icon', { src: ICONS[this._node.getState()] }, [
      this._pointerClass(),
      isRtl ? 'kawUiIconSuppressMirrorInRTL' : undefined,
      side && `${PART}StateIcon${side}`,
      zoomClass(`${PART}StateIcon`, this._level),
      `${PART}StateIcon`,
    ]);
  }

  stateText(): Text {
    const state = this._node.getState();
    const own = this._node.getStateText();
    // Only PlannedNegative has a text to fall back on. For Planned even a text set on the node is
    // dropped below.
    const text = state === 'PlannedNegative' ? own || 'Planned Negative' : own;
    const classes = [TEXT_CLASSES[state]];
    const shown = state === 'Planned' ? '' : text;
    return this._text('stateText', shown, { maxLines: 2, part: 'StateText', classes });
  }

  text1(): Text {
    const classes = this._isLarge() ? [zoomClass(`${PART}TextWithGap`, this._level)] : [];
    return this._furtherText(0, classes);
  }

  text2(): Text {
    return this._furtherText(1);
  }

  private get _level() {
    return this._node._getZoomLevel();
  }

  private _isLarge(): boolean {
    return this._level === 'One' || this._level === 'Two';
  }

  private _furtherText(index: number, classes?: (string | undefined)[]): Text {
    // Missing texts, or fewer than two, give undefined here, which _text() turns into an empty
    // string.
    const text = this._node.getTexts()?.[index];
    const isHidden = this._level === 'Three';
    const id = `text${index + 1}-control`;
    return this._text(id, text, { maxLines: 2, part: 'Text', classes, isHidden });
  }

  /** At the smallest size no text shows. */
  private _text(
    id: string,
    text: string | undefined,
    settings: {
      maxLines: number;
      part: string;
      classes?: (string | undefined)[];
      isHidden?: boolean;
    },
  ): Text {
    // The default for isHidden holds only where the caller passes none, as for the title and the
    // state text.
    const { maxLines, part, classes = [], isHidden = this._level === 'Four' } = settings;
    const control = new Text(this._node.getId(id), {
      wrapping: true,
      wrappingType: 'Hyphenated',
      visible: !isHidden,
      width: isHidden ? '0px' : '',
      maxLines: isHidden ? 0 : maxLines,
    });
    // Emptied apart from the hiding above, because text1() and text2() pass isHidden as false at
    // level Four and would otherwise still show their words.
    control.setText(this._level === 'Four' ? '' : (text ?? ''));
    return this._keep(id, control, [...classes, zoomClass(PART + part, this._level), PART + part]);
  }

  private _icon(
    id: string,
    settings: { src?: string; visible?: boolean },
    classes: (string | undefined)[],
  ): Icon {
    return this._keep(id, new Icon(this._node.getId(id), settings), classes);
  }

  private _keep<One extends Control>(
    id: string,
    control: One,
    classes: (string | undefined)[],
  ): One {
    // Callers may leave undefined in the list where a class does not apply, and it is skipped
    // here.
    for (const name of classes.filter((one) => one !== undefined)) {
      control.addStyleClass(name);
    }
    this._controls.set(id, control);
    // a press on it is one on the node
    return control.setParent(this._node, null, true);
  }

  /** A dimmed node cannot be pressed while others are highlighted. */
  private _pointerClass(): string | undefined {
    const { _parent: flow } = this._node;
    // Being dimmed matters only while the flow is in highlighted mode, or when the node has no
    // flow.
    const isPressable = (flow && !flow._bHighlightedMode) || !this._node._getDimmed();
    return isPressable ? 'kawUiIconPointer' : undefined;
  }
}
export default NodeContent;
