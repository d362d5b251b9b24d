import withoutQuery from '../../base/util/withoutQuery.ts';

export interface ScriptSettings {
  url: string;
  id?: string;
  attributes?: Record<string, string>;
}

/**
 * Runs a script from outside. The promise is resolved when it has run and rejected when it can't be
 * loaded. A script with the same id is replaced.
 */
function includeScript({ url, id, attributes = {} }: ScriptSettings): Promise<void> {
  return new Promise((resolve, reject) => {
    const script = document.createElement('script');
    for (const [name, value] of Object.entries(attributes)) {
      script.setAttribute(name, value);
    }
    if (id) {
      document.getElementById(id)?.remove();
      script.id = id;
    }
    script.src = url;
    script.addEventListener('load', () => resolve());
    script.addEventListener('error', () =>
      reject(new Error(`includeScript: '${withoutQuery(url)}' could not be loaded`)),
    );
    document.head.append(script);
  });
}

export default includeScript;
