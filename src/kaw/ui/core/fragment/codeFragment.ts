/** Fragments of the type "JS": "my.app.Form" names the module "my/app/Form.fragment". */
import { ManagedObject } from '../../base/ManagedObject.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import classLoading from '../classLoading.ts';
import type { CodeFragment, FragmentType } from './types.ts';

const definitions = new Map<string, CodeFragment>();

const codeFragment: FragmentType & { define(name: string, definition: CodeFragment): void } = {
  /** The loader will not look for the module any more. */
  define(name, definition) {
    definitions.set(name, definition);
    kaw.ui.loader._.declareModule(`${pathOf(name)}.js`);
  },

  load: ({ fragmentName }) => find(fragmentName!, true),

  init({ fragmentName, fragmentContent, containingView, oController }) {
    const definition = (fragmentContent ?? find(fragmentName!, false).unwrap()) as CodeFragment;
    const fragment = Object.assign(this, definition);
    this._oContainingView = containingView ?? this;

    const create = () => fragment.createContent(oController ?? containingView?.oController);
    const content = ManagedObject.runWithPreprocessors(() => this.fnScopedRunWithOwner(create), {
      settings: containingView?._fnSettingsPreprocessor,
    });
    return SyncPromise.resolve(content).then((controls) => {
      this._aContent.push(...[controls ?? []].flat());
      return this.getContent();
    });
  },
};

export default codeFragment;

/** A module defines its fragment by the global factory, or has it as its value. */
function find(name: string, async: boolean): SyncPromise<CodeFragment> {
  const known = definitions.get(name);
  return known
    ? SyncPromise.resolve(known)
    : classLoading
        .load<CodeFragment>(pathOf(name), async)
        .then((value) => definitions.get(name) ?? value);
}

function pathOf(name: string): string {
  return `${classLoading.toPath(name)}.fragment`;
}
