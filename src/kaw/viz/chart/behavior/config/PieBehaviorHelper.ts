/*
 * Shifts selected slices outwards along their middle angle and puts them back on deselection. The
 * state lives in the DOM: `offsetDone` marks a slice that is out, and `inPos` and `outPos` hold a
 * label's two places, so deselecting needs no other record.
 */
import Selection from '../../../framework/common/svg/Selection.ts';
import DataGraphics from '../../../framework/common/util/DataGraphics.ts';
import NumberUtils from '../../../framework/common/util/NumberUtils.ts';
import BehaviorUtil from './BehaviorUtil.ts';

interface SliceData {
  midAngle: number;
  r: number;
  /** Its label. */
  decoras?: Element;
}

type Slices = Element | readonly Element[];

/** Of the radius. */
const PULL = 0.05;
/**
 * Matches only a leading translate with two values, so a rotation after it is left alone.
 */
const TRANSLATION = /^translate\(([^,\s)]+)[,\s]+([^)]+)\)/;

/** Pulls slices out of their pie, each with its label. The elements' attributes hold how far. */
const PieBehaviorHelper = {
  /** The only slice of a pie stays where it is. */
  selectDataPoint(slices: Slices): void {
    for (const slice of BehaviorUtil.turnToArray(slices)) {
      const data = DataGraphics.getData<SliceData>(slice);
      if (data && (slice.previousSibling || slice.nextSibling)) {
        pullOut(slice, data);
      }
    }
  },

  deselectDataPoint(slices: Slices): void {
    for (const slice of BehaviorUtil.turnToArray(slices)) {
      // A slice that was never pulled out, or is already back, is skipped.
      if (slice.getAttribute('offsetDone') === 'true') {
        select(slice).attrs({ transform: 'translate(0,0)', offsetDone: false });
        moveLabel(DataGraphics.getData<SliceData>(slice)?.decoras, 'inPos');
      }
    }
  },
};

export default PieBehaviorHelper;

function pullOut(slice: Element, { midAngle, r, decoras: label }: SliceData): void {
  const { round } = NumberUtils;
  // The angle runs clockwise from the top, as y grows downwards: 0 moves a slice up, and a quarter
  // turn with a radius of 100 moves it about 5 to the right.
  const [dx, dy] = [Math.sin(midAngle), -Math.cos(midAngle)].map((part) => round(PULL * r * part));

  select(slice).attrs({
    transform: `translate(${dx},${dy})`,
    translateOffsetX: dx,
    translateOffsetY: dy,
    offsetDone: true,
  });
  // Measured once only; a label already shifted would otherwise pass for one at rest and drift
  // further with each selection.
  if (label && !label.hasAttribute('inPos')) {
    const [, x = 0, y = 0] = TRANSLATION.exec(label.getAttribute('transform') ?? '') ?? [];
    select(label).attrs({
      inPos: `${Number(x)},${Number(y)}`,
      outPos: `${round(Number(x) + dx)},${round(Number(y) + dy)}`,
    });
  }
  moveLabel(label, 'outPos');
}

/** A label that is turned stays so. */
function moveLabel(label: Element | undefined, to: 'inPos' | 'outPos'): void {
  if (label?.hasAttribute(to)) {
    // With an `outPos` of "15,20", "translate(10,20) rotate(30)" becomes "translate(15,20)
    // rotate(30)".
    const rest = label.getAttribute('transform')?.replace(TRANSLATION, '') ?? '';
    label.setAttribute('transform', `translate(${label.getAttribute(to)})${rest}`);
  }
}

function select(element: Element): Selection {
  return new Selection(element as SVGElement);
}
