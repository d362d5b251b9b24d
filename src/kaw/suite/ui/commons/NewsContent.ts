import { NewsContent as MobileClass } from '../../../m/NewsContent.ts';
import { declareClass } from '../../../ui/base/declareClass.ts';
import type { Arguments } from '../../../ui/base/declared.ts';
import './library.ts';

/** The news content of the mobile library, under the name that older applications know. */
export class NewsContent extends MobileClass {
  static {
    declareClass(this, 'kaw.suite.ui.commons.NewsContent', {
      metadata: { library: 'kaw.suite.ui.commons', deprecated: true },
    });
  }

  constructor(...args: Arguments<NewsContent>) {
    super(...args);
  }
}
export default NewsContent;
