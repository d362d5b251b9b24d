import Constants from '../../../../framework/extension/Constants.ts';
import BaseWrapper from './BaseWrapper.ts';

/** The chart's title, as an extension chart sees it. */
export class TitleWrapper extends BaseWrapper {
  readonly name = Constants.ModuleName.title;
}

export default TitleWrapper;
