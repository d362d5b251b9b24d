import TemplateManager from '../../framework/common/template/TemplateManager.ts';
import ListenerBook from '../ListenerBook.ts';
import warnOfMisuse from '../warnOfMisuse.ts';
import type { Choice } from './isChoice.ts';
import isChoice from './isChoice.ts';

/** `kaw.viz.api.env.Template`: the template of the charts that name none. */
const Template = {
  /** Loads the template where that is needed, and makes it current. */
  set<Self>(this: Self, ...given: Choice): Self | undefined {
    if (!isChoice(given)) {
      return warnOfMisuse();
    }
    const [id, done, failed] = given;

    TemplateManager.apply(id, done, this, failed);
    return this;
  },

  get(): string | undefined {
    return TemplateManager.current().id;
  },

  load<Self>(this: Self, ...given: Parameters<typeof TemplateManager.load>): Self {
    TemplateManager.load(...given);
    return this;
  },

  ...new ListenerBook(TemplateManager, 'all').operations(),
};

export default Template;
