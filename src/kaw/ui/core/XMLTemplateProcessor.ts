/**
 * Turns the XML of a view or a fragment into controls. The namespace and the tag of an element name a
 * class, its attributes are the settings, and its children fill the aggregations.
 */
import future from '../../base/future.ts';
import LoaderExtensions from '../../base/util/LoaderExtensions.ts';
import type { PropertyBindingInfo } from '../base/bindingRecords.ts';
import { ManagedObject } from '../base/ManagedObject.ts';
import { SyncPromise } from '../base/SyncPromise.ts';
import XMLHelper from '../util/XMLHelper.ts';
import classLoading from './classLoading.ts';
import namespaces from './xml/namespaces.ts';
import { TemplateReading } from './xml/TemplateReading.ts';
import type { Container, ParseConfiguration, ParsedEntry } from './xml/types.ts';

type Kind = 'view' | 'fragment';

const XMLTemplateProcessor = {
  /**
   * Answers what the elements below the root have given; without `async` the answer has settled on
   * return. A view gets its settings and its content on the way, and its markup is in the answer.
   */
  parseTemplatePromise(
    root: Element,
    container: Container,
    async = false,
    configuration: ParseConfiguration = {},
  ): SyncPromise<ParsedEntry[]> {
    const reading = new TemplateReading(container, async, configuration);
    return SyncPromise.resolve().then(() =>
      container.isA('kaw.ui.core.mvc.XMLView')
        ? reading.readView(toViewRoot(root, container.sViewName))
        : reading.readFragment(toFragmentRoot(root)),
    );
  },

  /** The root element of the file: "my.app.Form" and "fragment" name "my/app/Form.fragment.xml". */
  loadTemplate(name: string, kind: Kind): Element {
    return XMLTemplateProcessor.loadTemplatePromise(name, kind, false).unwrap() as Element;
  },

  loadTemplatePromise(name: string, kind: Kind, async = true): SyncPromise<Element> {
    const file = `${classLoading.toPath(name)}.${kind}.xml`;
    return SyncPromise.resolve()
      .then(() => LoaderExtensions.loadResource({ name: file, async }))
      .then((text) => XMLTemplateProcessor.parseDefinition(text, file));
  },

  /** The root element of a text. A node is copied, since reading changes it. */
  parseDefinition(definition: unknown, name: string): Element {
    if (typeof definition !== 'string') {
      const node = (definition as Document).documentElement ?? (definition as Element);
      return node.cloneNode(true) as Element;
    }
    const { documentElement, parseError } = XMLHelper.parse(definition);
    if (parseError.errorCode !== 0) {
      throw new Error(
        `The XML of ${name} cannot be parsed: ${parseError.reason} (line ${parseError.line})`,
      );
    }
    return documentElement;
  },

  /** The bindings of a text like "{a>/x},{b>/y}" by their models: the last of each, or all in a list. */
  _calculatedModelMapping(text: string, context?: object, asLists?: boolean) {
    const info: PropertyBindingInfo | undefined = ManagedObject.bindingParser(text, context);
    const mapping = new Map<string, PropertyBindingInfo[]>();
    if (info?.formatter) {
      checkFragments([...(info.formatter.textFragments ?? [])]);
    }
    for (const part of (info?.formatter ? info.parts : info && [info]) ?? []) {
      const model = String(part.model);
      mapping.set(model, [...(mapping.get(model) ?? []), part]);
    }
    return Object.fromEntries(
      [...mapping].map(([model, parts]) => [model, asLists ? parts : parts.at(-1)]),
    );
  },
};

export default XMLTemplateProcessor;

function toViewRoot(root: Element, name: string | undefined): Element {
  if (namespaces.isMarkup(root)) {
    return wrap(root, namespaces.VIEW, 'View');
  }
  if (root.namespaceURI !== namespaces.VIEW || !/^(XML)?View$/.test(root.localName)) {
    future.errorThrows(
      `XMLView's root node must be 'View' or 'XMLView' and have the namespace 'kaw.ui.core.mvc'${name ? ` (View name: ${name})` : ''}`,
    );
  }
  return root;
}

function toFragmentRoot(root: Element): Element {
  return namespaces.isCore(root, 'FragmentDefinition')
    ? root
    : wrap(root, namespaces.CORE, 'FragmentDefinition');
}

function wrap(element: Element, namespace: string, tag: string): Element {
  const wrapper = element.ownerDocument.createElementNS(namespace, tag);
  element.parentNode?.replaceChild(wrapper, element);
  wrapper.append(element);
  return wrapper;
}

/** Bindings and commas have to take turns. */
function checkFragments(fragments: unknown[]): void {
  if (fragments.length % 2 === 0) {
    throw new Error('The last entry is no binding');
  }
  for (const [index, fragment] of fragments.entries()) {
    if (index % 2 === 0 && typeof fragment === 'string') {
      throw new Error('Binding expected not a string');
    }
    if (index % 2 === 1 && fragment !== ',') {
      throw new Error("Missing delimiter ','");
    }
  }
}
