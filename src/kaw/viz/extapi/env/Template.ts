import ListenerBook from '../../api/ListenerBook.ts';
import type { TemplatePackage } from '../../framework/common/template/TemplateManager.ts';
import TemplateManager from '../../framework/common/template/TemplateManager.ts';
import ObjectUtils from '../../framework/common/util/ObjectUtils.ts';

/**
 * `kaw.viz.extapi.env.Template`: the registered templates. They are handed out as copies, which can be
 * changed and registered under another id.
 */
const Template = {
  /** An id that is taken is refused: who replaces a template unregisters it first. */
  register(template: TemplatePackage): void {
    TemplateManager.register(template);
  },

  unregister(id: string): TemplatePackage | undefined {
    return TemplateManager.unregister(id);
  },

  isRegistered(id: string): boolean {
    return TemplateManager.isLoaded(id);
  },

  /** The id of the current template. */
  get(): string | undefined {
    return TemplateManager.current().id;
  },

  current(): Partial<TemplatePackage> {
    return ObjectUtils.clone(TemplateManager.current());
  },

  getPackage(id: string): TemplatePackage | null {
    return ObjectUtils.clone(TemplateManager.retrieve(id) ?? null);
  },

  ...new ListenerBook(TemplateManager, 'all').operations(),
};

export default Template;
