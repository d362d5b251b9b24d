/*
 * Heads a lane of a process flow, and also serves as the start, end and process symbols in the
 * header row. A lane carries an id, position, text, icon and node states, while a symbol made by
 * the factory methods carries just a type and the header mode. Position and state can be
 * overridden from outside without touching the declared properties, and the getters prefer the
 * override. The renderer asks for the matching spoken text, and a tap ends in the press event.
 */
import './library.ts';
import ImageHelper from '../../../m/ImageHelper.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import type { ManagedObject } from '../../../ui/base/ManagedObject.ts';
import { Control } from '../../../ui/core/Control.ts';
import type { ControlEvent } from '../../../ui/events/ControlEvent.ts';
import ProcessFlowLaneHeaderRenderer from './ProcessFlowLaneHeaderRenderer.ts';
import ring from './processflow/laneheader/ring.ts';
import type { LaneState } from './processflow/layout/laneStates.ts';
import getText from './util/getText.ts';

/**
 * The values are endings of text keys, so PlannedNegative is looked up as
 * PF_ARIA_STATUS_PLNNEGATIVE. A state that is not listed, Neutral among them, is read out with the
 * NEUTRAL text.
 */
const STATE_TEXTS: Readonly<Record<string, string>> = {
  Positive: 'POSITIVE',
  Negative: 'NEGATIVE',
  Critical: 'CRITICAL',
  Planned: 'PLANNED',
  PlannedNegative: 'PLNNEGATIVE',
};

/** Heads a lane, or marks where the process starts, goes on and ends. */
export class ProcessFlowLaneHeader extends Control {
  /** What the id of a lane ends in that was split off the one before. */
  static readonly MERGED = '#';
  /**
   * The values serve twice: as endings of text keys in _getSymbolAriaText, and as part of the
   * class names in the renderer, which lowers the case of what follows the first letter.
   */
  static readonly symbolType = {
    startSymbol: 'START',
    endSymbol: 'END',
    processSymbol: 'PROCESS',
  } as const;

  static {
    declareClass(this, 'kaw.suite.ui.commons.ProcessFlowLaneHeader', {
      metadata: {
        library: 'kaw.suite.ui.commons',
        properties: {
          laneId: { type: 'string', group: 'Misc', defaultValue: '' },
          /** Lanes are counted from 0. */
          position: { type: 'int', group: 'Misc', defaultValue: 0 },
          text: { type: 'string', group: 'Misc', defaultValue: '' },
          iconSrc: { type: 'string', group: 'Misc', defaultValue: '' },
          /** How many nodes have each state. The flow counts them where it has any. */
          state: { type: 'object[]', group: 'Misc', defaultValue: null },
        },
        events: {
          /** The lane header stands in place of the parameters. */
          press: {},
        },
      },
      renderer: ProcessFlowLaneHeaderRenderer,
    });
  }

  /**
   * These fields are declared for their types alone and emit no code. A real field would be
   * initialised after super() returns and would wipe a value set during construction.
   */
  declare _mergedLanePosition: number | false;
  declare _countedState: LaneState[] | null;
  declare _isOfHeaderMode: boolean;
  declare _symbolType: string | undefined;
  declare _oImageControl: ReturnType<typeof ImageHelper.getImageControl> | undefined;

  constructor(...args: Arguments<ProcessFlowLaneHeader>) {
    super(...args);
  }

  static createNewStartSymbol(isHeaderMode: boolean): ProcessFlowLaneHeader {
    return createSymbol(ProcessFlowLaneHeader.symbolType.startSymbol, isHeaderMode);
  }

  static createNewEndSymbol(isHeaderMode: boolean): ProcessFlowLaneHeader {
    return createSymbol(ProcessFlowLaneHeader.symbolType.endSymbol, isHeaderMode);
  }

  static createNewProcessSymbol(isHeaderMode: boolean): ProcessFlowLaneHeader {
    return createSymbol(ProcessFlowLaneHeader.symbolType.processSymbol, isHeaderMode);
  }

  override init(): void {
    this._mergedLanePosition = false;
    this._countedState = null;
    this._isOfHeaderMode = false;
  }

  override exit(): void {
    this._oImageControl?.destroy();
  }

  /** Which nodes stand below it, and where, is up to the flow. */
  override invalidate(origin?: ManagedObject): void {
    super.invalidate(origin);
    // Without an origin the change began in this header, so the parent is told as well and gets
    // the header as origin. A call that already has an origin is not passed on here.
    if (!origin) {
      this.getParent()?.invalidate(this);
    }
  }

  /** Lanes that were split off push it on. */
  getPosition(): number {
    // The test is against false, not for truth, because 0 is a valid position to be moved to.
    return this._mergedLanePosition === false
      ? this.getProperty('position')
      : this._mergedLanePosition;
  }

  /**
   * Passing false gives up the override, and getPosition reads the property again.
   */
  _setMergedPosition(position: number | false): void {
    this._mergedLanePosition = position;
  }

  /** What the flow has counted goes before what the application says. */
  getState(): LaneState[] | null {
    // Null falls back to the property, but an empty counted list still wins over it.
    return this._countedState ?? this.getProperty('state');
  }

  _setCountedState(states: LaneState[] | null): void {
    this._countedState = states;
  }

  /** A lane right after this one, for nodes whose parents stand here. */
  _createMergedLane(): ProcessFlowLaneHeader {
    // A lane 'a' at position 2 yields 'a#' at 3, and splitting that one yields 'a##' at 4. The
    // flow renderer relies on this growing id to put such lanes under one header. States are not
    // copied.
    const lane = new ProcessFlowLaneHeader({ position: this.getPosition() + 1 });
    lane.setLaneId(this.getLaneId() + ProcessFlowLaneHeader.MERGED);
    return lane.setText(this.getText()).setIconSrc(this.getIconSrc());
  }

  _setHeaderMode(isHeaderMode: boolean): void {
    this._isOfHeaderMode = isHeaderMode;
  }

  _isHeaderMode(): boolean {
    return this._isOfHeaderMode;
  }

  _getSymbolType(): string | undefined {
    return this._symbolType;
  }

  _getImage(id: string, src: string): Control {
    const settings = { src, useIconTooltip: false };
    // The former image is handed in and the result kept, so that exit destroys the latest one.
    this._oImageControl = ImageHelper.getImageControl(id, this._oImageControl, this, settings);
    return this._oImageControl;
  }

  // presses, by the mouse, fingers and keys

  override ontap(event: ControlEvent): void {
    this._press(event);
  }

  _press(event: ControlEvent): void {
    event.preventDefault();
    this.fireEvent('press', this as object);
    // The tap goes no further than the header, so controls around it do not take it for a press of
    // their own.
    event.stopPropagation();
    event.stopImmediatePropagation();
  }

  // what it says

  _getAriaText(): string {
    // Shares are fractions, so 0.25 is read as 25%, and a state whose share is 0 is left out. Each
    // share is rounded by itself: three shares of a third read 33% each and do not add up to 100.
    const states = this.getState() ?? [];
    const shares = ring.rescale(states.map(({ value }) => value));
    const parts = states.flatMap(({ state }, index) =>
      shares[index] > 0
        ? `${Math.round(shares[index] * 100)}% ${this._getAriaTextForStatusValue(state)}`
        : [],
    );
    const status = parts.length > 0 ? `${getText('PF_ARIA_STATUS')} ${parts.join(', ')}` : '';
    // Empty parts are dropped first, so a lane without text or without states leaves no stray
    // comma.
    return [this.getText(), status].filter(Boolean).join(', ');
  }

  _getAriaTextForStatusValue(state: string): string {
    return getText(`PF_ARIA_STATUS_${STATE_TEXTS[state] ?? 'NEUTRAL'}`);
  }

  _getSymbolAriaText(): string {
    return this._symbolType ? getText(`PF_ARIA_SYMBOL_LANE_${this._symbolType}`) : '';
  }
}
export default ProcessFlowLaneHeader;

/**
 * Gives a new control on each call, with no lane id or text. It has no parent yet; the caller must
 * attach it.
 */
function createSymbol(type: string, isHeaderMode: boolean): ProcessFlowLaneHeader {
  const symbol = new ProcessFlowLaneHeader();
  symbol._symbolType = type;
  symbol._setHeaderMode(isHeaderMode);
  return symbol;
}
