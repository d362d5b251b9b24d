import Constants from '../common/util/Constants.ts';
import UADetector from '../common/util/UADetector.ts';
import PropertyManager from '../property/PropertyManager.ts';

const { KEY, LTR, RTL } = Constants.LANGUAGE_DIRECTION;

/** The surroundings of one chart: the direction in which its language runs. */
export class EnvManager extends PropertyManager {
  constructor() {
    super();
    this.add(KEY, LTR);
  }

  isRTL(): boolean {
    return this.get(KEY) === RTL;
  }

  /** Whether the platform mirrors text anchors in right-to-left text, so that they must be swapped. */
  isRTLAnchorCompensation(): boolean {
    return this.isRTL() && !UADetector.isIE();
  }

  /** The anchor that puts a text's left end at its position. */
  textAnchor(): 'start' | 'end' {
    return this.isRTLAnchorCompensation() ? 'end' : 'start';
  }

  /** Whether a shortened text has its dots first. */
  reverseDots(): boolean {
    return this.isRTL() && UADetector.isIE();
  }
}

export default EnvManager;
