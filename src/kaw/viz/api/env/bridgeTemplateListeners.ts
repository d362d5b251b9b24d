import ObjectPath from '../../../base/util/ObjectPath.ts';
import warnOfMisuse from '../warnOfMisuse.ts';

type Listener = (this: unknown, ...args: unknown[]) => unknown;

interface Template {
  addListener(listener: Listener): unknown;
  removeListener(listener: Listener): unknown;
}

/** One registration: what each engine's template interface was given in the listener's place. */
type Join = { template: Template; wrapper: Listener }[];

/** Where the classic engine and this one keep their own interfaces. */
const ENGINES = ['__kaw_v2', '__kaw_v3'];

/**
 * Has the published template interfaces call a listener once all loaded engines have announced a
 * change, so that nobody needs to know which of them changes first.
 */
function bridgeTemplateListeners(): void {
  for (const path of ['api.env.Template', 'extapi.env.Template']) {
    Object.assign(ObjectPath.get<Template>(`kaw.viz.${path}`)!, bridgeOf(path));
  }
}

/** Both operations answer what this engine's own do. */
function bridgeOf(path: string): Template {
  const joins = new Map<Listener, Join[]>();

  return {
    addListener(listener) {
      if (typeof listener !== 'function') {
        return warnOfMisuse();
      }
      const templates = ENGINES.flatMap(
        (root) => ObjectPath.get<Template>(`${root}.${path}`) ?? [],
      );
      const join = joinOf(templates, listener);

      joins.set(listener, [...(joins.get(listener) ?? []), join]);
      return join.map(({ template, wrapper }) => template.addListener(wrapper)).at(-1);
    },

    removeListener(listener) {
      const oldest = joins.get(listener)?.shift();

      if (joins.get(listener)?.length === 0) {
        joins.delete(listener);
      }
      return oldest?.map(({ template, wrapper }) => template.removeListener(wrapper)).at(-1);
    },
  };
}

/** The listener gets the receiver and the arguments of the notice that completes the round. */
function joinOf(templates: readonly Template[], listener: Listener): Join {
  const notified = new Set<Template>();

  return templates.map((template) => ({
    template,
    wrapper(...args) {
      if (notified.add(template).size === templates.length) {
        notified.clear();
        listener.apply(this, args);
      }
    },
  }));
}

export default bridgeTemplateListeners;
