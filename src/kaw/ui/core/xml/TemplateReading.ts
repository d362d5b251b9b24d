/**
 * One reading of a view's or a fragment's XML. Nodes are read strictly one after the other, so
 * controls are made in the order of the document however long their classes take to load.
 */
import Log from '../../../base/Log.ts';
import type { ManagedMetadata } from '../../base/ManagedMetadata.ts';
import { ManagedObject, type Settings } from '../../base/ManagedObject.ts';
import type { AggregationInfo } from '../../base/metadata/AggregationInfo.ts';
import { SyncPromise } from '../../base/SyncPromise.ts';
import { Control } from '../Control.ts';
import ExtensionPoint from '../ExtensionPoint.ts';
import { View } from '../mvc/View.ts';
import type { IdScope } from '../mvc/view/types.ts';
import { AttributeReader } from './AttributeReader.ts';
import { Children } from './Children.ts';
import loadControlClass from './loadControlClass.ts';
import loadRequired from './loadRequired.ts';
import markup from './markup.ts';
import namespaces from './namespaces.ts';
import stash from './stash.ts';
import type {
  Container,
  ControlClass,
  Locals,
  Outcome,
  ParseConfiguration,
  ParsedEntry,
} from './types.ts';

/** Where an element stands. */
interface Place {
  locals: Locals;
  /** None at the top of a fragment. */
  aggregation?: AggregationInfo | undefined;
  /** Directly in a view, markup is written by that view; elsewhere it needs a sub-view. */
  takesMarkup?: boolean;
}

/**
 * A list even for a single element, since an element may give nothing, one object, or many render
 * calls.
 */
type Reading<Result = Outcome> = SyncPromise<Result[]>;

/**
 * Reads one root for one container. The steps hand on promises of outcome lists; Children sorts
 * the outcomes into the settings of the parent, which is constructed after its children. All
 * objects pass through create, which records them so that guard can undo a failed reading.
 */
export class TemplateReading {
  private readonly container: Container;
  private readonly scope: IdScope;
  private readonly async: boolean;
  private readonly configuration: ParseConfiguration;
  /**
   * In the order of creation, which puts children before their parent.
   */
  private readonly created: ManagedObject[] = [];

  constructor(container: Container, async: boolean, configuration: ParseConfiguration) {
    this.container = container;
    // Ids and the controller come from the containing view, if there is one. Otherwise the
    // container is its own scope, and readMarkup relies on this difference.
    this.scope = container._oContainingView ?? container;
    this.async = async;
    this.configuration = configuration;
  }

  /** The attributes and children of the root become the settings of the view. */
  readView(root: Element): Reading<ParsedEntry> {
    const view = this.container;
    const metadata = view.getMetadata();
    // The view already exists, so its settings are applied and not passed to a constructor; id,
    // viewName and type are split off and not applied again.
    return this.guard(root, (locals) =>
      this.readSettings(root, metadata, locals).then(({ id, viewName, type, ...settings }) => {
        const children = new Children(settings);
        return this.readChildren(root, metadata, children, { locals, takesMarkup: true }).then(
          (outcomes) => {
            // The view may have been destroyed while classes were loading. Nothing is applied
            // then, and the controls made so far go with it.
            if (view.isDestroyed()) {
              this.destroyCreated();
              return [];
            }
            addStyleClasses(
              this.run(() => view.applySettings(settings)),
              root,
            );
            // Providers run after the settings are applied, so that the target already holds its
            // children. Their entries are then filtered out of the result, which keeps controls
            // and render calls.
            return children.extend(view, this.async).then(() => outcomes.filter(isParsedEntry));
          },
        );
      }),
    );
  }

  readFragment(root: Element): Reading<ParsedEntry> {
    return this.guard(root, (locals) => this.readElements(root, { locals })).then((outcomes) =>
      outcomes.filter(isParsedEntry),
    );
  }

  /** A failed reading leaves no controls behind, so that their ids are free for another try. */
  private guard<Result>(
    root: Element,
    read: (locals: Locals) => Reading<Result>,
    outer = this.configuration.locals,
  ): Reading<Result> {
    // Starting from a resolved promise turns an error thrown by loadRequired into a rejection, so
    // that the cleanup below sees it as well.
    return SyncPromise.resolve()
      .then(() => this.asOwner(() => loadRequired(root, outer ?? {}, this.async)))
      .then(read)
      .catch((error) => {
        this.destroyCreated();
        throw error;
      });
  }

  private destroyCreated(): void {
    // The splice empties the list, so a second call finds nothing to destroy. Reversed, a parent
    // goes before the children that were made for it.
    for (const object of this.created.splice(0).reverse()) {
      object.destroy();
    }
  }

  /** Answers what the default aggregation has got, with the markup in between. */
  private readChildren(
    element: Element,
    metadata: ManagedMetadata,
    children: Children,
    place: Place,
  ): Reading {
    const defaultAggregation = metadata.getDefaultAggregation();

    return inSequence([...element.children], (child) => {
      // A child is an aggregation tag if it shares the namespace of its parent and the metadata
      // knows its name. Any other child is taken for a control of the default aggregation.
      const named =
        child.namespaceURI === element.namespaceURI
          ? metadata.getAggregation(child.localName)
          : undefined;
      const aggregation = named ?? defaultAggregation;
      if (!aggregation) {
        throw new Error(
          `Cannot add direct child without default aggregation defined for control ${metadata.getName()}`,
        );
      }
      // This also holds if the default aggregation is written out as a tag, so both notations give
      // the same result.
      const isDefault = aggregation === defaultAggregation;
      const inner = {
        locals: place.locals,
        aggregation,
        takesMarkup: place.takesMarkup && isDefault,
      };
      // An aggregation tag is only a wrapper, so its children are read in its place.
      return (named ? this.readElements(child, inner) : this.readElement(child, inner)).then(
        (outcomes) => {
          for (const outcome of outcomes) {
            children.add(aggregation, outcome);
          }
          // The outcomes of other aggregations are in the settings by now. Those of the default
          // one are also returned, because a view needs them in order with its markup; readControl
          // ignores them.
          return isDefault ? outcomes : [];
        },
      );
    });
  }

  private readElements(parent: Element, place: Place): Reading {
    return inSequence([...parent.children], (child) => this.readElement(child, place));
  }

  private readElement(element: Element, place: Place): Reading {
    // Extension points and markup are sorted out first, since no control class is to be loaded for
    // their tags.
    if (namespaces.isCore(element, 'ExtensionPoint')) {
      return this.readExtensionPoint(element, place);
    }
    if (namespaces.isMarkup(element)) {
      return this.readMarkup(element, place);
    }

    this.checkTag(element);
    const isStashed = element.getAttribute('stashed') === 'true';
    element.removeAttribute('stashed');
    const loading = this.asOwner(() => loadControlClass(element, this.async));
    return loading.then((controlClass) => {
      // An element without a class gives no outcome, and the reading goes on with the next one.
      if (controlClass && isStashed) {
        return this.createStandIn(element, controlClass, place.locals);
      }
      return controlClass ? this.readControl(element, controlClass, place.locals) : [];
    });
  }

  private readControl(
    element: Element,
    controlClass: ControlClass,
    outer: Locals,
  ): Reading<ManagedObject> {
    const metadata = controlClass.getMetadata();
    // The modules come before the attributes, because listeners and bindings may refer to them by
    // their local names.
    const loading = this.asOwner(() => loadRequired(element, outer, this.async));
    return loading.then((locals) =>
      this.readSettings(element, metadata, locals).then((settings) => {
        // Children writes into this very settings object, so it must be complete before the
        // constructor gets it: attributes first, then children, then the control.
        const children = new Children(settings);
        return this.readChildren(element, metadata, children, { locals })
          .then(() => this.create(() => this.construct(controlClass, settings)))
          .then((controls) => {
            for (const control of controls) {
              addStyleClasses(control, element);
            }
            // Several controls can come from one element, as with a fragment; extension points are
            // applied to the first.
            return children.extend(controls[0], this.async).then(() => controls);
          });
      }),
    );
  }

  /**
   * A failure is logged in any case. In async mode it also rejects, unless the processing mode is
   * "SequentialLegacy"; otherwise the control is made from the settings read before the failure.
   */
  private readSettings(
    element: Element,
    metadata: ManagedMetadata,
    locals: Locals,
  ): SyncPromise<Settings> {
    // The list of pending types is filled by read, so it may be passed to SyncPromise.all only in
    // the step after it.
    const reader = new AttributeReader(this.scope, locals, this.async);
    return SyncPromise.resolve()
      .then(() => this.asOwner(() => reader.read(element, metadata)))
      .then(() => SyncPromise.all(reader.pendingTypes))
      .catch((cause) => {
        const id = element.hasAttribute('id') ? ` id="${element.getAttribute('id')}"` : '';
        const message = `Error found in '${this.getName()}' at <${element.nodeName}${id}>: ${cause?.message ?? cause}`;
        Log.error(message);
        if (this.async && this.container._sProcessingMode !== 'SequentialLegacy') {
          throw new Error(message, { cause });
        }
      })
      .then(() => reader.settings);
  }

  /** Views and fragments have factories, and are complete before the reading goes on. */
  private construct(controlClass: ControlClass, settings: Settings): unknown {
    const metadata = controlClass.getMetadata();
    const { async, scope } = this;
    const processingMode = this.container._sProcessingMode;

    if (metadata.isA('kaw.ui.core.Fragment')) {
      const Fragment = kaw.ui.requireSync('kaw/ui/core/Fragment');
      // The order of the spread decides: a type attribute replaces "XML", but the containing view
      // and the processing mode can't be set from attributes.
      const options = { type: 'XML', ...settings, containingView: scope, processingMode };
      return async ? Fragment.load(options) : new Fragment(options).getContent();
    }
    // A view element without a viewName is constructed like an ordinary control.
    if (metadata.isA('kaw.ui.core.mvc.View') && settings.viewName) {
      const type = settings.type ?? metadata.getStaticProperty('_sType');
      return View._create({ ...settings, type, async, processingMode });
    }
    return new controlClass(settings);
  }

  /**
   * Runs the constructor under owner and preprocessor, waits for a fragment or an async view to be
   * complete, and records the result for destroyCreated.
   */
  private create(construct: () => unknown): Reading<ManagedObject> {
    return SyncPromise.resolve(this.run(construct))
      .then((made) => (made instanceof View && made.oAsyncState ? made.loaded() : made))
      .then((made) => {
        // Brings all results into one form: nothing gives [], one object gives [object], and the
        // content array of a fragment stays a flat list.
        const objects = [made ?? []].flat() as ManagedObject[];
        this.created.push(...objects);
        return objects;
      });
  }

  private readMarkup(element: Element, place: Place): Reading {
    const { container, scope, async } = this;
    // The children of a refused element are dropped along with it.
    if (markup.isRefused(element)) {
      return SyncPromise.resolve([]);
    }
    // Within a control or a fragment nobody writes loose markup, so an XML view is made for it.
    // That view gets a copy of the whole subtree and reads the children itself, which is why they
    // aren't walked here.
    if (!place.takesMarkup) {
      const localId = element.getAttribute('id');
      const id = localId ? scope.createId(localId) : undefined;
      const xmlNode = element.cloneNode(true) as Element;
      const processingMode = container._sProcessingMode;
      const settings = {
        id,
        xmlNode,
        containingView: scope,
        locals: place.locals,
        async,
        processingMode,
      };
      return this.create(() => new (kaw.ui.requireSync('kaw/ui/core/mvc/XMLView'))(settings));
    }

    // True for an element at most one level below the top, if the container belongs to the scope
    // of another view. The container then stands in for the id of that element.
    const isSubViewRoot = scope !== container && !element.parentElement?.parentElement;
    const { start, end } = markup.toCalls(element, scope, isSubViewRoot ? container : undefined);
    // All child nodes count here, not just elements, to keep the text between them; comments give
    // nothing. A div with "Hi" and a Button becomes openStart, openEnd, text, the Button and close
    // in one flat list.
    return inSequence([...element.childNodes], (node): Reading => {
      if (node.nodeType === Node.ELEMENT_NODE) {
        return this.readElement(node as Element, place);
      }
      const isText = node.nodeType === Node.TEXT_NODE || node.nodeType === Node.CDATA_SECTION_NODE;
      return SyncPromise.resolve<Outcome[]>(isText ? [['text', [node.nodeValue]]] : []);
    }).then((inner) => [...start, ...inner, ...end]);
  }

  private readExtensionPoint(element: Element, { locals, aggregation }: Place): Reading {
    // Handed over as a function, so that the default content need not be read if the extension
    // point is filled otherwise. Without takesMarkup, markup in it becomes sub-views, so the
    // filter removes just the entries of nested extension points.
    const createDefault = () =>
      this.readElements(element, { locals }).then((outcomes) =>
        outcomes.filter((outcome) => outcome instanceof ManagedObject),
      );
    const name = element.getAttribute('name') ?? '';
    const result = ExtensionPoint._factory(this.scope, name, createDefault, aggregation?.name);
    // An entry with a provider is passed on for Children to collect; other results are the
    // controls themselves or a promise of them.
    return SyncPromise.resolve<Outcome[] | PromiseLike<Outcome[]>>(
      'providerClass' in result ? [result] : result,
    );
  }

  private createStandIn(
    element: Element,
    controlClass: ControlClass,
    locals: Locals,
  ): Reading<ManagedObject> {
    const localId = element.getAttribute('id');
    if (!localId) {
      throw new Error(`The stashed <${element.nodeName}> in '${this.getName()}' needs an id`);
    }
    const readLater = (async: boolean) => {
      // A reading of its own has its own list of created objects, so a failure at this late point
      // doesn't destroy the controls of the first reading. The locals of the place are kept for
      // it.
      const later = new TemplateReading(this.container, async, this.configuration);
      return later.guard(element, (own) => later.readControl(element, controlClass, own), locals);
    };
    return this.create(() => stash(controlClass, this.scope.createId(localId), readLater));
  }

  /** Under the owner and the preprocessor of the container, whatever holds at the time. */
  private run<Result>(callback: () => Result): Result {
    // A preprocessor given with the configuration takes the place of the one of the view; they
    // aren't combined.
    const { fnRunWithPreprocessor } = this.configuration;
    const settings = this.scope._fnSettingsPreprocessor;
    return this.asOwner(() =>
      fnRunWithPreprocessor
        ? fnRunWithPreprocessor(callback)
        : ManagedObject.runWithPreprocessors(callback, { settings }),
    );
  }

  /** Where others have modules of the same names, the loader gives those of the owner. */
  private asOwner<Result>(callback: () => Result): Result {
    return ManagedObject.runWithOwner(callback, this.container._sOwnerId);
  }

  private checkTag({ localName }: Element): void {
    // Only the part after the last dot counts: "table.Column" is checked as "Column". A lower-case
    // name gives a warning, and the class is loaded all the same.
    const shortName = localName.slice(localName.lastIndexOf('.') + 1);
    if (/^[a-z]/.test(shortName)) {
      Log.warning(
        `View or Fragment '${this.getName()}' contains a Control tag that starts with lower case '${shortName}'`,
        this.container.getId(),
        'kaw.ui.core.XMLTemplateProcessor#lowerCase',
      );
    }
  }

  private getName(): string {
    const { container, scope } = this;
    return container.sViewName ?? container._sFragmentName ?? scope.sViewName ?? container.getId();
  }
}

export default TemplateReading;

/**
 * Reads an item only after the one before it has finished, and collects the outcomes in the order
 * of the items.
 */
function inSequence<Item>(items: Item[], read: (item: Item) => Reading): Reading {
  const outcomes: Outcome[] = [];
  const proceed = (start: number): Reading | Outcome[] => {
    // a loop for what is at hand, so that a long list needs no deep stack
    for (let index = start; index < items.length; index++) {
      const step = read(items[index]).then((own) => void outcomes.push(...own));
      // A step that is pending or has failed leaves the loop: the rest follows once it is
      // fulfilled, and a failure passes through without reading further items.
      if (!step.isFulfilled()) {
        return step.then(() => proceed(index + 1));
      }
    }
    return outcomes;
  };
  // Inside a then, an error that read throws directly becomes a rejection too.
  return SyncPromise.resolve().then(() => proceed(0));
}

function isParsedEntry(outcome: Outcome): outcome is ParsedEntry {
  return Array.isArray(outcome) || outcome instanceof ManagedObject;
}

function addStyleClasses(object: ManagedObject, element: Element): void {
  if (object instanceof Control) {
    object.addStyleClass(element.getAttribute('class') ?? '');
  }
}
