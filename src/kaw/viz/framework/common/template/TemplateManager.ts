import type { PropertyTree, ScaleDefinition } from '../../core/options.ts';
import type { ListenerRecord } from '../util/Listeners.ts';
import Listeners from '../util/Listeners.ts';
import ObjectUtils from '../util/ObjectUtils.ts';
import ResourceLoader from '../util/ResourceLoader.ts';
import UrlUtils from '../util/UrlUtils.ts';
import type { CategoryEntry, Finisher } from './Category.ts';
import Category from './Category.ts';

/** The chart templates: the properties and scales that lie under the user's, for each chart type. */

export interface TemplatePackage extends CategoryEntry {
  name?: string;
  properties?: Record<string, PropertyTree>;
  scales?: Record<string, ScaleDefinition[]>;
  /** Style text, or from selector to style property to value. */
  css?: string | Record<string, Record<string, string | number>>;
  isGhost?: boolean;
}

export interface Template extends TemplatePackage {
  css: string;
  props(chartType: string): PropertyTree | undefined;
  getScales(chartType: string): ScaleDefinition[] | undefined;
}

type Callback = (() => void) | null;

const listeners = new Listeners();

/** The packages that have arrived for a template that is being loaded: each folder may bring one. */
const arriving = new Map<string, { loads: number; packages: TemplatePackage[] }>();
let currentId: string | undefined = 'default';

const operations = {
  /** The folders that hold a folder for each template. */
  loadPath: [] as string[],

  /** The category becomes the manager's member of that name. */
  registerCategory<Entry extends CategoryEntry, Finished extends Entry = Entry>(
    name: string,
    finish?: Finisher<Entry>,
    scope?: unknown,
  ): Category<Entry, Finished> {
    Category.refuseUnfit(operations, name, finish);

    const category = new Category<Entry, Finished>(name, operations, finish?.bind(scope));
    Object.assign(operations, { [name]: category });
    return category;
  },

  /** An id is taken once: who replaces a template unregisters it first. */
  register(template: TemplatePackage): void {
    const waiting = arriving.get(template?.id);

    if (waiting) {
      waiting.packages.push(template);
    } else {
      templates.register(template);
    }
  },

  unregister(id: string): TemplatePackage | undefined {
    if (id === currentId) {
      currentId = undefined;
    }
    arriving.get(id)?.packages.splice(0);
    return templates.unregister(id);
  },

  get(id: string | null | undefined): Template | undefined {
    return id ? templates.get(id) : undefined;
  },

  retrieve(id: string): Template | undefined {
    return operations.get(id);
  },

  isLoaded(id: string): boolean {
    return templates.has(id);
  },

  /** The template of charts that name none: "default" at first, an empty record while there is none. */
  current(): Partial<Template> {
    return operations.get(currentId) ?? {};
  },

  /** Makes the template current, after loading it where that is needed, and tells the listeners. */
  apply(id: string, done?: Callback, scope?: unknown, failed?: Callback): void {
    const makeCurrent = () => {
      currentId = id;
      listeners.notify(id);
      done?.call(scope);
    };
    operations.load(id, makeCurrent, failed?.bind(scope));
  },

  /** Loads those of the templates that are not registered; it has failed when one is still missing. */
  load(ids: string | readonly string[], done?: Callback, failed?: Callback): void {
    const missing = [ids].flat().filter((id) => !templates.has(id));
    let open = missing.length;

    if (open === 0) {
      done?.();
    }
    for (const id of missing) {
      loadTemplate(id, () => {
        if (--open === 0) {
          (missing.every(operations.isLoaded) ? done : failed)?.();
        }
      });
    }
  },

  addListener(record: ListenerRecord): void {
    listeners.add(record);
  },

  removeListener(record: ListenerRecord): void {
    listeners.remove(record);
  },
};

const templates = operations.registerCategory<TemplatePackage, Template>(
  'template',
  finishTemplate,
);
const TemplateManager = Object.assign(operations, { template: templates });

function finishTemplate(template: TemplatePackage): void {
  template.css = cssTextOf(template);
  Object.defineProperties(template, {
    props: { value: (chartType: string) => template.properties?.[chartType] },
    getScales: { value: (chartType: string) => template.scales?.[chartType] },
  });
}

function cssTextOf({ css }: TemplatePackage): string {
  if (typeof css === 'string') {
    return css;
  }
  const rules = Object.entries(css ?? {}).map(([selector, styles]) => {
    const declarations = Object.entries(styles).map(([name, value]) => `${name}:${value};`);
    return `${selector}{${declarations.join('')}}`;
  });
  return rules.join('');
}

function loadTemplate(id: string, done: () => void): void {
  const waiting = arriving.get(id) ?? { loads: 0, packages: [] };

  waiting.loads++;
  arriving.set(id, waiting);
  ResourceLoader.loadResource({
    id,
    paths: operations.loadPath,
    getUrl: (folder) => UrlUtils.buildUrlInfo(folder, id, 'template.js'),
    getCssFile: (folder) => UrlUtils.buildUrlInfo(folder, id, 'template.css'),
    onComplete() {
      if (--waiting.loads === 0) {
        arriving.delete(id);
      }
      waiting.packages.splice(0).forEach(addPackage);
      done();
    },
  });
}

/** The first package of an id is the template; the others extend it. */
function addPackage(added: TemplatePackage): void {
  const template = templates.get(added.id);

  if (template) {
    ObjectUtils.extend(true, template, {
      ...added,
      abstract: undefined,
      css: cssTextOf(template) + cssTextOf(added),
    });
  } else {
    templates.register(added);
  }
}

export default TemplateManager;
