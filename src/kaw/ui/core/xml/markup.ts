/** Plain markup in an XML view, as calls of the render manager. Nothing in it runs as script. */
import Log from '../../../base/Log.ts';
import type { ManagedObject } from '../../base/ManagedObject.ts';
import type { IdScope } from '../mvc/view/types.ts';
import type { RendererInterface } from '../rendering/RendererInterface.ts';
import namespaces from './namespaces.ts';
import type { RenderCall } from './types.ts';

const VOID_TAGS = /^(area|br|col|hr|img|input|source|track|wbr)$/i;
/**
 * Matched against the whole local name without regard to case, so "Script" is refused and
 * "metadata" is not.
 */
const REFUSED_TAGS = /^(base|embed|frame|iframe|link|meta|object|script)$/i;

const markup = {
  isRefused({ localName }: Element): boolean {
    const isRefused = REFUSED_TAGS.test(localName);
    if (isRefused) {
      Log.error(`The element "${localName}" is not allowed in a view and is left out`);
    }
    return isRefused;
  },

  /** The calls before and after the children. The outermost element of a sub-view is its element. */
  toCalls(
    element: Element,
    scope: IdScope,
    subView?: ManagedObject,
  ): { start: RenderCall[]; end: RenderCall[] } {
    const tag = element.localName;
    const localId = element.getAttribute('id');
    // For a sub-view root the object itself is passed in place of an id string, which ties the tag
    // to that view.
    const id = subView ?? (localId ? scope.createId(localId) : undefined);
    const attributes = [...element.attributes].flatMap(toAttributeCalls);

    // Void tags exist in HTML only; an SVG element is opened and closed even if its name is in the
    // list.
    return element.namespaceURI === namespaces.HTML && VOID_TAGS.test(tag)
      ? { start: [['voidStart', [tag, id]], ...attributes, ['voidEnd', []]], end: [] }
      : {
          start: [['openStart', [tag, id]], ...attributes, ['openEnd', []]],
          end: [['close', [tag]]],
        };
  },

  // The operation is the name of a method of the render manager, called with the manager as
  // "this".
  replay(rm: RendererInterface, [operation, args]: RenderCall): void {
    Reflect.apply(rm[operation], rm, args);
  },
};

export default markup;

function toAttributeCalls({ name, value, namespaceURI }: Attr): RenderCall[] {
  // Control characters and blanks are removed before the comparison, so " javascript:x" counts as
  // script too.
  const isScript = /^on/i.test(name) || /^javascript:/i.test(value.replace(/[\0- ]/g, ''));
  // The id is already part of the start call, and declarations and core attributes serve the
  // reading alone.
  if (
    name === 'id' ||
    isScript ||
    namespaceURI === namespaces.DECLARATIONS ||
    namespaceURI === namespaces.CORE
  ) {
    return [];
  }
  if (name === 'class') {
    return (value.match(/\S+/g) ?? []).map((className) => ['class', [className]]);
  }
  if (name === 'style') {
    // A semicolon within parentheses doesn't end a rule: "background:url(a;b);color:red" gives two
    // rules, with the values "url(a;b)" and "red".
    const rules = value.matchAll(/([\w-]+)\s*:((?:[^;(]|\([^)]*\))+)/g);
    return [...rules].map(([, property, rule]) => ['style', [property, rule.trim()]]);
  }
  return [['attr', [name, value]]];
}
