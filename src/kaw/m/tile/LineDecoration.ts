/**
 * A tile in LineMode flows like text, so on large screens its hover and focus look is one element for
 * each of its lines. They are drawn anew shortly after whatever may have moved the text.
 */
import deepEqual from '../../base/util/deepEqual.ts';
import { Timers } from '../../base/util/Timers.ts';
import { Control } from '../../ui/core/Control.ts';
import ResizeHandler from '../../ui/core/ResizeHandler.ts';
import type { GenericTile } from '../GenericTile.ts';
import measureLines, { type Line, type LineLayout } from './measureLines.ts';
import surroundings from './surroundings.ts';

const END_EVENTS = ['transitionend', 'animationend'];

/** Changes within this many milliseconds give one drawing. */
const DELAY = 10;

export class LineDecoration {
  private readonly tile: GenericTile;
  private readonly timers = new Timers();
  private resizeId: string | undefined;
  private unwatchScreen: (() => void) | undefined;
  /** The element whose animations are listened to. */
  private animated: Element | null | undefined;
  private drawn: LineLayout | undefined;
  private lastRun: string | undefined;

  constructor(tile: GenericTile) {
    this.tile = tile;
  }

  /** Before a rendering, which may be the one that hides the tile. */
  prepare(): void {
    this.stop();
    this.moveFollowers();
  }

  /** After a rendering. */
  start(): void {
    const { tile } = this;
    if (tile.getMode() !== 'LineMode') {
      return;
    }
    const isLarge = surroundings.isScreenLarge();
    this.unwatchScreen = surroundings.watchScreen(() => {
      if (surroundings.isScreenLarge() !== isLarge) {
        tile.invalidate();
      }
    });
    if (isLarge) {
      const parent = tile.getParent();
      const around = parent instanceof Control ? parent : tile.getDomRef()?.parentElement;
      this.resizeId = around ? ResizeHandler.register(around, () => this.queue()) : undefined;
      this.queue();
    }
  }

  stop(): void {
    this.timers.stopAll();
    ResizeHandler.deregister(this.resizeId);
    this.unwatchScreen?.();
    this.unwatchScreen = undefined;
    this.listenTo(undefined);
    this.drawn = undefined;
  }

  private queue(): void {
    this.timers.restart('draw', () => this.draw(), DELAY);
  }

  /** A tile whose length has changed moves the line tiles that follow it. */
  private moveFollowers(): void {
    const { tile, lastRun } = this;
    this.lastRun = describeRun(tile);
    if (lastRun === undefined || lastRun === this.lastRun) {
      return;
    }
    const siblings = [tile.getParent()?.getAggregation(tile.sParentAggregationName ?? '')].flat();
    for (const sibling of siblings.slice(siblings.indexOf(tile) + 1)) {
      if (isLineTile(sibling)) {
        sibling._decoration.queue();
      }
    }
  }

  private draw(): void {
    const { tile } = this;
    const layout = measureLines(tile);
    const helper = tile.getDomRef('styleHelper');
    // only the need for a break depends on what moves elsewhere in the page
    this.listenTo(layout?.lineBreak ? tile.getUIArea()?.getRootNode() : undefined);
    if (!helper || deepEqual(layout, this.drawn)) {
      return;
    }
    this.drawn = layout;
    const side = layout?.rtl ? 'right' : 'left';
    helper.replaceChildren(...(layout?.lines ?? []).map((line) => createLine(line, side)));
    if (layout) {
      helper.style[side] = `${-(layout.rtl ? layout.positionRight : layout.positionLeft)}px`;
    }
  }

  private listenTo(element: Element | null | undefined): void {
    for (const type of END_EVENTS) {
      this.animated?.removeEventListener(type, this.onAnimationEnd);
      element?.addEventListener(type, this.onAnimationEnd);
    }
    this.animated = element;
  }

  /** What tiles animate themselves moves nothing. */
  private readonly onAnimationEnd = ({ target }: Event): void => {
    if (!(target as Element).closest('.kawMGT')) {
      this.queue();
    }
  };
}

/** All that decides the tile's length in the line; nothing where it has no part in one. */
function describeRun(tile: GenericTile): string {
  if (!tile.getVisible() || tile.getMode() !== 'LineMode') {
    return '';
  }
  const texts = [tile.getHeader(), tile.getSubheader(), tile.getAppShortcut()];
  return [...texts, tile.getSystemInfo(), tile.getState(), tile.getScope()].join('\n');
}

function isLineTile(object: unknown): object is GenericTile {
  const isTile = Control.isObjectA(object, 'kaw.m.GenericTile');
  return isTile && (object as GenericTile).getMode() === 'LineMode';
}

function createLine({ offset, width }: Line, side: 'left' | 'right'): HTMLElement {
  const createBox = (className: string) =>
    Object.assign(document.createElement('div'), { className });
  const line = createBox('kawMGTLineStyleHelper');
  Object.assign(line.style, { [side]: `${offset.x}px`, top: `${offset.y}px`, width: `${width}px` });
  line.append(createBox('kawMGTLineStyleHelperInner'));
  return line;
}

export default LineDecoration;
