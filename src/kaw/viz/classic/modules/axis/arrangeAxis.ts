import UADetector from '../../../framework/common/util/UADetector.ts';
import TextUtils from '../../util/TextUtils.ts';
import AxisBody, { type AxisBodyInput } from './AxisBody.ts';

export interface AxisArrangement {
  /** Missing while there is nothing to show of it. */
  body?: AxisBody;
  /** The thickness of the title, without and with the gap to the body; 0 when it is not shown. */
  titleHeight: number;
  titleSpace: number;
}

export interface AxisArrangementInput extends AxisBodyInput {
  title: string;
  /** The greatest thickness that the axis may have. */
  limit: number;
  /** Whether there is anything for which the body stands. */
  hasBody: boolean;
}

/** In pixels, between the title and the body. */
const TITLE_GAP = 6;
/** What an indicator takes of the body on devices that are held in the hand. */
const INDICATOR_SPACE = 12;

/** Shares the thickness of an axis out. Where it is short, the title or the body gives way first. */
function arrangeAxis({ title, limit, hasBody, ...input }: AxisArrangementInput): AxisArrangement {
  const { hideTitleFirst, indicator, title: settings } = input.properties;
  const body = hasBody ? new AxisBody(input) : undefined;
  const height =
    settings?.visible && title
      ? TextUtils.measure(title, input.style.realStyle.titleString).height
      : 0;
  const bodyThickness = hideTitleFirst ? (body?.leastThickness() ?? 0) : 0;
  const isTitleShown = height > 0 && height + TITLE_GAP + bodyThickness <= limit;
  const titleHeight = isTitleShown ? height : 0;
  const titleSpace = isTitleShown ? height + TITLE_GAP : 0;
  const bodySpace = limit - titleSpace;
  const indicatorSpace = UADetector.isMobile() && indicator?.enable ? INDICATOR_SPACE : 0;

  if (!hideTitleFirst && bodySpace <= indicatorSpace) {
    return { titleHeight, titleSpace };
  }
  body?.fitInto(bodySpace);
  return { body, titleHeight, titleSpace };
}

export default arrangeAxis;
