/** The key of an application's saved state, as it stands in the hash. */
const NAME = 'kaw-iapp-state';

const FORM = new RegExp(`([?&]${NAME}=)([^&]+)`);
/** As a step of the path, or as its first. Bookmarks still hold these. */
const OLD_FORMS = [new RegExp(`(/${NAME}=)([^/?]+)`), new RegExp(`(^${NAME}=)([^/?]+)`)];

const innerStateKey = {
  NAME,

  read(hash = ''): string | undefined {
    return [FORM, ...OLD_FORMS].find((form) => form.test(hash))?.exec(hash)?.[2];
  },

  /** The hash with that key in place of any other. */
  write(hash: string | undefined = '', key: string): string {
    if (FORM.test(hash)) {
      return hash.replace(FORM, (_, start) => start + key);
    }
    const oldForm = OLD_FORMS.find((form) => form.test(hash));
    const rest = oldForm ? hash.replace(oldForm, '') : hash;
    return `${rest}${rest.includes('?') ? '&' : '?'}${NAME}=${key}`;
  },
};

export default innerStateKey;
