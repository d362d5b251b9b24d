/** Finds the script element that started the framework, and the folder of its resources. */

export interface BootstrapScript {
  tag?: HTMLScriptElement;
  url?: string;
  resourceRoot?: string;
}

const BOOT_FILE =
  /^((?:[^?#]*\/)?)(?:kaw-ui-(?:core|custom|boot|merged)(?:-[^?#/]*)?|jquery\.kaw\.global|zt5loader(?:-autoconfig)?)\.js(?:[?#]|$)/;

/** Answers an empty record when there is no such script. */
function bootstrapScript(): BootstrapScript {
  const scripts = Array.from(window.document?.scripts ?? []).filter((tag) =>
    tag.hasAttribute('src'),
  );
  const marked = scripts.find(({ id }) => id === 'kaw-ui-bootstrap');
  const url = marked?.getAttribute('src') ?? '';
  const [resourceRoot] = url.match(/^(?:.*\/)?resources\//) ?? [];
  if (marked && resourceRoot) {
    return { tag: marked, url, resourceRoot };
  }

  for (const tag of scripts) {
    const source = tag.getAttribute('src')!;
    const match = source.match(BOOT_FILE);
    if (match) {
      return { tag, url: source, resourceRoot: match[1] };
    }
  }
  return {};
}

export default bootstrapScript;
