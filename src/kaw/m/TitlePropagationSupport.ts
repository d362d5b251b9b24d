/**
 * Lets a container name the form that it begins with by its own title. Applied to a control or to the
 * prototype of its class: `TitlePropagationSupport.call(Dialog.prototype, 'content', getTitleId)`.
 */
import ControlBehavior from '../ui/core/ControlBehavior.ts';
import { Element } from '../ui/core/Element.ts';

/** What the container has after the call. */
export interface PropagatesTitle {
  /** For `init`: from then on the title is handed on before each rendering. */
  _initTitlePropagationSupport(): void;
  /** Answers whether there was a form to take it. */
  _propagateTitleIdToChildControl(): boolean;
}

interface Form extends Element {
  _suggestTitleId?(id: string): unknown;
}

const FORMS = [
  'kaw.ui.layout.form.SimpleForm',
  'kaw.ui.layout.form.Form',
  'kaw.ui.comp.smartform.SmartForm',
];

function TitlePropagationSupport<Container extends object>(
  this: Container,
  aggregationName: string,
  getTitleId: (this: Container) => string | null | undefined,
): void {
  if (!(this instanceof Element)) {
    return;
  }
  const operations: PropagatesTitle & ThisType<Container & Element & PropagatesTitle> = {
    _initTitlePropagationSupport() {
      this.addEventDelegate({ onBeforeRendering: () => this._propagateTitleIdToChildControl() });
    },

    _propagateTitleIdToChildControl() {
      const [first]: (Form | null)[] = [this.getAggregation(aggregationName)].flat();
      const titleId = ControlBehavior.isAccessibilityEnabled() && getTitleId.call(this);
      if (!titleId || !first?._suggestTitleId || !first.isA(FORMS)) {
        return false;
      }
      first._suggestTitleId(titleId);
      return true;
    },
  };
  Object.assign(this, operations);
}

export default TitlePropagationSupport;
