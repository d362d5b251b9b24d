/** A view whose definition is an XML document: "my.app.Main" names the file "my/app/Main.view.xml". */
import future from '../../../base/future.ts';
import { declareClass } from '../../base/declareClass.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import type { Control } from '../Control.ts';
import { HTML } from '../HTML.ts';
import XMLTemplateProcessor from '../XMLTemplateProcessor.ts';
import type { ParsedEntry } from '../xml/types.ts';
import { View } from './View.ts';
import type { Preprocessor } from './view/preprocessors.ts';
import type { IdScope, ProcessingMode, ViewSettings } from './view/types.ts';
import type { CacheSettings } from './view/xmlViewCache.ts';
import xmlViewCache from './view/xmlViewCache.ts';
import XMLViewRenderer from './XMLViewRenderer.ts';

type Registration = [
  syncSupport?: boolean,
  onDemand?: boolean | Record<string, unknown>,
  settings?: Record<string, unknown>,
];

/**
 * Reads its definition in initViewSettings, takes the controller's name from the root element, and
 * parses that element into controls and markup once the controller is connected. It does not call
 * the inherited onControllerConnected, so createContent plays no part here.
 */
export class XMLView extends View {
  static {
    declareClass(this, 'kaw.ui.core.mvc.XMLView', {
      metadata: { library: 'kaw.ui.core' },
      renderer: XMLViewRenderer,
    });
  }

  static override _sType = 'XML';

  /** The first two get the root element, one after the other; the last gets the view. */
  static PreprocessorType: Record<string, string> = {
    XML: 'xml',
    VIEWXML: 'viewxml',
    CONTROLS: 'controls',
  };

  /**
   * Held only from reading the definition until parsing starts; afterwards getControllerName
   * answers undefined.
   */
  declare _xContent: Element | undefined;
  /**
   * Markup and controls in the order in which the renderer writes them; the entries that are
   * arrays are markup.
   */
  declare _aParsedContent: ParsedEntry[];
  /**
   * The renderer sets it when it looks for a kept element, and clears it once that element is back
   * in place.
   */
  declare _$oldContent: JQuery | undefined;
  declare oAfterRenderingNotifier: Control | undefined;
  /** Of a sub-view: who gives the ids and the handlers. */
  declare _oContainingView: IdScope | undefined;
  declare _sProcessingMode: ProcessingMode | undefined;

  constructor(...args: ConstructorParameters<typeof View>) {
    super(...args);
  }

  static override create(settings: ViewSettings): Promise<View> {
    return View.create({ ...settings, type: 'XML' });
  }

  /** The view type may be left out. */
  static override registerPreprocessor(
    type: string,
    preprocessor: Preprocessor | undefined,
    ...args: [viewType: string, ...Registration] | Registration
  ): void {
    // The view type is a string and syncSupport a boolean, so the first argument tells which form
    // of the call was used.
    const hasViewType = typeof args[0] === 'string';
    if (hasViewType && args[0] !== XMLView._sType) {
      throw new TypeError(
        `View types other than ${XMLView._sType} are not supported by XMLView.registerPreprocessor, check View.registerPreprocessor instead`,
      );
    }
    const name = type.toUpperCase();
    if (!Object.hasOwn(XMLView.PreprocessorType, name)) {
      future.errorThrows(
        `kaw.ui.core.mvc.XMLView: Preprocessor could not be registered due to unknown sType "${name}"`,
      );
      return;
    }
    // Without the view type the rest starts with syncSupport in both forms: ["XML", true] becomes
    // [true].
    const rest = args.slice(hasViewType ? 1 : 0) as Registration;
    View.registerPreprocessor(
      XMLView.PreprocessorType[name],
      preprocessor,
      XMLView._sType,
      ...rest,
    );
  }

  /**
   * An asynchronous view can be rendered before its definition is parsed; the empty list lets
   * onBeforeRendering and the renderer loop over it.
   */
  override init(): void {
    this._aParsedContent = [];
  }

  override exit(): void {
    super.exit();
    // The notifier is not added to any aggregation of the view, so it has to be destroyed by hand.
    this.oAfterRenderingNotifier?.destroy();
  }

  override isSubView(): boolean {
    return !!this._oContainingView;
  }

  /**
   * A sub-view gets no controller of its own, since the view around it supplies the handlers.
   */
  override getControllerName(): string | undefined {
    return (!this.isSubView() && this._xContent?.getAttribute('controllerName')) || undefined;
  }

  override initViewSettings(settings: ViewSettings): unknown {
    const { xmlNode, containingView, processingMode, cache, async } = settings;
    this._oContainingView = containingView;
    this._sProcessingMode = processingMode;
    // A given node is used as it is, without the preprocessors for "xml" and "viewxml". The cache
    // is used only by asynchronous views; a synchronous one reads its definition afresh even if
    // cache settings are given.
    const reading =
      xmlNode ?? (cache && async ? this._readCached(settings, cache) : this._read(settings));
    return SyncPromise.resolve(reading).then((root) => {
      this._xContent = root;
    });
  }

  override onControllerConnected(
    _controller: unknown,
    { async, locals }: ViewSettings = {},
  ): unknown {
    // The root is there because _build runs initViewSettings first. The reference is dropped so
    // that the view does not hold the document after parsing.
    const root = this._xContent!;
    this._xContent = undefined;
    return XMLTemplateProcessor.parseTemplatePromise(root, this, async, { locals }).then(
      (entries) => {
        this._aParsedContent = entries;
      },
    );
  }

  override onBeforeRendering(): void {
    super.onBeforeRendering();
    this._aParsedContent = followContent(this._aParsedContent, this.getContent());
  }

  /**
   * Made at the first need and then reused. The renderer writes it inside the part set aside, and
   * its own onAfterRendering triggers the restoring of the kept element.
   */
  _getAfterRenderingNotifier(): Control {
    if (!this.oAfterRenderingNotifier) {
      this.oAfterRenderingNotifier = new HTML();
      this.oAfterRenderingNotifier.addEventDelegate({
        onAfterRendering: () => XMLViewRenderer.restore(this),
      });
    }
    return this.oAfterRenderingNotifier;
  }

  /**
   * Content wins over a name if both are given. The preprocessors run one after the other, so
   * "viewxml" sees what "xml" has returned.
   */
  _read({ viewName, viewContent, async }: ViewSettings): SyncPromise<Element> {
    if (!viewName && !viewContent) {
      throw new Error('Neither view name nor view content is given. One of them is required.');
    }
    const root = viewContent
      ? XMLTemplateProcessor.parseDefinition(viewContent, String(this))
      : XMLTemplateProcessor.loadTemplatePromise(viewName!, 'view', !!async);
    return SyncPromise.resolve(root)
      .then((source) => this.runPreprocessor('xml', source))
      .then((source) => this.runPreprocessor('viewxml', source));
  }

  /**
   * What is stored has already been through both preprocessors, because _read runs them; a hit
   * therefore skips loading and preprocessing alike.
   */
  async _readCached(settings: ViewSettings, cache: CacheSettings): Promise<Element> {
    const request = await xmlViewCache.createRequest(this, cache);
    let root = await xmlViewCache.read(request);
    if (!root) {
      root = await this._read(settings);
      await xmlViewCache.write(request, root);
    }
    return root;
  }
}

export default XMLView;

/**
 * Code may have added, moved or taken out controls. Those that were there share out their places in
 * the markup; a new one stands before its successor, or after all the markup.
 */
function followContent(parsed: ParsedEntry[], content: Control[]): ParsedEntry[] {
  // With markup m1 to m3, the parsed list [m1, A, m2, B, m3] and the content [A, N, B] give [m1,
  // A, m2, N, B, m3]. For the content [B, A] the two swap places and the markup stays.
  const hasPlace = new Set(parsed);
  const isInContent = new Set<ParsedEntry>(content);
  const entries: ParsedEntry[] = [];
  let next = 0;

  for (const entry of parsed) {
    if (Array.isArray(entry)) {
      entries.push(entry);
    } else if (isInContent.has(entry)) {
      // Takes controls up to and including the next one that had a place, so new ones land before
      // it. Each parsed control that is still in the content uses up one such control, which ends
      // the loop before the content runs out.
      do {
        entries.push(content[next]);
      } while (!hasPlace.has(content[next++]));
    }
  }
  // What is left are new controls behind the last old one. They become part of the list and so
  // have a place at the next rendering.
  return [...entries, ...content.slice(next)];
}
