/**
 * A model over an XML document. A path leads from the root element through the names of elements,
 * with positions where there are several, to "@name" for an attribute or to the text of an element:
 * "/channel/item/0/@id".
 */
import { declareClass } from '../../base/declareClass.ts';
import XMLHelper from '../../util/XMLHelper.ts';
import type { BindingParameters } from '../Binding.ts';
import { ClientModel } from '../ClientModel.ts';
import type { ListBinding } from '../ListBinding.ts';
import type { Filters, MaybeContext, Sorters } from '../Model.ts';
import type { TreeBinding } from '../TreeBinding.ts';

export class XMLModel extends ClientModel {
  static {
    declareClass(this, 'kaw.ui.model.xml.XMLModel');
  }

  /** Takes a document, or the URL to load it from. */
  constructor(data?: Document | string | null) {
    super();
    if (typeof data === 'string') {
      this._loadFirst(data, () => this.loadData(data));
    } else if (data) {
      this.oData = data;
    }
  }

  setData(document: Document): void {
    this.oData = document;
    this.checkUpdate();
  }

  getXML(): string {
    return XMLHelper.serialize(this.oData);
  }

  setXML(text: string): void {
    const document = XMLHelper.parse(text);
    if (document.parseError.errorCode !== 0) {
      throw new SyntaxError(`The text is no XML: ${document.parseError.reason}`);
    }
    this.setData(document);
  }

  /** Settles when the document has arrived in the model; rejects when it can't be loaded or parsed. */
  loadData(url: string): Promise<void> {
    return this._load(url, 'application/xml', (text = '') => this.setXML(text));
  }

  /** The text of an element or attribute. */
  override getProperty(path?: string, context?: MaybeContext): string | null | undefined {
    const found = this._getObject(path, context);
    return Array.isArray(found) ? found[0]?.textContent : found;
  }

  /** The element at the path. */
  override getObject(path?: string, context?: MaybeContext): Element | undefined {
    const found = this._getObject(path, context);
    return Array.isArray(found) ? found[0] : undefined;
  }

  override setProperty(
    path: string,
    value: unknown,
    context?: MaybeContext,
    asyncUpdate?: boolean,
  ): boolean {
    const [, elementPath, attribute] = /^(.*?)(?:\/?@([^/]+))?$/.exec(path)!;
    const element = this.getObject(elementPath, context);
    if (!element) {
      return false;
    }

    const text = String(value ?? '');
    if (attribute) {
      element.setAttribute(attribute, text);
    } else {
      element.textContent = text;
    }
    this.checkUpdate(false, asyncUpdate);
    return true;
  }

  override bindList(
    path: string,
    context?: MaybeContext,
    sorters?: Sorters,
    filters?: Filters,
    parameters?: BindingParameters,
  ): ListBinding {
    const binding = super.bindList(path, context, sorters, filters, parameters);
    binding.getEntryData = (entry) => XMLHelper.serialize(entry.getObject());
    return binding;
  }

  override bindTree(): TreeBinding {
    return this._refuse('bindTree');
  }

  /** The elements at the path, or the text of an attribute. */
  override _getObject(
    path?: string,
    context?: MaybeContext,
  ): Element[] | string | null | undefined {
    const resolvedPath = this.resolve(path, context);
    const root: Element | null | undefined = this.oData.documentElement;
    if (resolvedPath === undefined || !root) {
      return undefined;
    }

    let elements = [root];
    for (const part of resolvedPath.split('/').filter((name) => name)) {
      if (part.startsWith('@')) {
        return elements[0]?.getAttribute(part.slice(1));
      }
      elements = /^\d+$/.test(part)
        ? elements.slice(Number(part), Number(part) + 1)
        : childrenNamed(elements[0], part);
    }
    return elements;
  }
}
export default XMLModel;

function childrenNamed(parent: Element | undefined, name: string): Element[] {
  return parent ? XMLHelper.childrenOf(parent).filter(({ nodeName }) => nodeName === name) : [];
}
