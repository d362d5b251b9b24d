/*
 * Writes an icon or an image to a renderer. An icon URI is looked up in the icon pool and becomes
 * a span with a glyph of the icon's font; other URIs become an img. Both ways merge the caller's
 * attributes over defaults, let complete() add an id and the hiding of decoration, and write what
 * is left through writeAttributes().
 */
import future from '../../../base/future.ts';
import Log from '../../../base/Log.ts';
import encodeCSS from '../../../base/security/encodeCSS.ts';
import uid from '../../../base/util/uid.ts';
import pictures from '../../dom/pictures.ts';
import type IconPool from '../IconPool.ts';
import type { IconInfo } from '../icons/IconInfo.ts';
import type { RendererInterface } from './RendererInterface.ts';

/**
 * Fits "id-12-3", but neither "id-12" nor "my-id-12-3".
 */
const GENERATED_ID = /^id-\d+-\d+$/;

// biome-ignore lint/suspicious/noExplicitAny: attributes take texts, numbers and flags
type Attributes = Record<string, any>;

function writeIcon(
  rm: RendererInterface,
  uri: string,
  classes: string | string[] | null = [],
  given: Record<string, unknown> | null = {},
): void {
  const pool = getIconPool();
  const info = pool.isIconURI(uri) ? pool.getIconInfo(uri) : null;
  // Null stands for an image URL, undefined for an icon URI that the pool doesn't know. Only the
  // latter ends here, with nothing written.
  if (info === undefined) {
    Log.error(
      `An unregistered icon: ${uri} is used in kaw.ui.core.RenderManager's writeIcon method.`,
    );
    return;
  }

  const classNames = typeof classes === 'string' ? [classes] : (classes ?? []);
  if (info) {
    writeGlyph(rm, info, classNames, given ?? {});
  } else {
    writeImage(rm, uri, classNames, given ?? {});
  }
}

function writeGlyph(
  rm: RendererInterface,
  info: IconInfo,
  classes: string[],
  given: Attributes,
): void {
  const mirroring = info.suppressMirroring ? [] : ['kawUiIconMirrorInRTL'];
  rm.openStart('span');
  for (const name of [...classes, 'kawUiIcon', ...mirroring]) {
    rm.class(name);
  }

  const attributes = complete(rm, {
    'data-kaw-ui-icon-content': info.content,
    role: 'presentation',
    title: info.text || null,
    ...given,
  });
  // An empty text counts as missing: with alt "" and title "Save" the name is "Save".
  const name = given.alt || given.title || info.text || info.name;
  // With the id "id-1-2" and a given "aria-labelledby" of "x", the attribute becomes "x
  // id-1-2-label", and the hidden span below carries the name under that id. This needs the id
  // that complete() has set.
  const labelId = attributes['aria-labelledby'] ? `${attributes.id}-label` : null;
  if (labelId) {
    attributes['aria-labelledby'] += ` ${labelId}`;
  } else if (!('aria-label' in given)) {
    attributes['aria-label'] = name;
  }
  writeAttributes(rm, attributes);
  rm.style('font-family', `'${encodeCSS(info.fontFamily)}'`);
  rm.openEnd();

  if (labelId) {
    rm.openStart('span', labelId).style('display', 'none').openEnd().text(name).close('span');
  }
  rm.close('span');
}

function writeImage(
  rm: RendererInterface,
  url: string,
  classes: string[],
  given: Record<string, unknown>,
): void {
  rm.voidStart('img');
  for (const name of classes) {
    rm.class(name);
  }
  writeAttributes(
    rm,
    complete(rm, { role: 'presentation', alt: '', src: pictures.areSeen ? url : null, ...given }),
  );
  rm.voidEnd();
}

function complete(rm: RendererInterface, attributes: Record<string, unknown>): Attributes {
  if (!attributes.id) {
    // An id that an earlier pass has made is kept, so that rendering again changes nothing.
    const old = rm._output.getOldAttribute?.('id') ?? '';
    attributes.id = GENERATED_ID.test(old) ? old : uid();
  }
  // Runs after the merge, so a given "aria-hidden" is overwritten unless the caller also gives
  // another role.
  if (attributes.role === 'presentation') {
    attributes['aria-hidden'] = true;
  }
  return attributes;
}

function writeAttributes(rm: RendererInterface, attributes: Record<string, unknown>): void {
  for (const [name, value] of Object.entries(attributes)) {
    // Null leaves an attribute out, which is how callers drop a default. False, 0 and "" are
    // passed on.
    if (value !== null && value !== undefined) {
      rm.attr(name, value);
    }
  }
}

function getIconPool(): typeof IconPool {
  const name = 'kaw/ui/core/IconPool';
  const pool = kaw.ui.require<typeof IconPool>(name);
  if (pool) {
    return pool;
  }
  future.warningThrows(
    'kaw/ui/core/IconPool must be loaded before kaw.ui.core.RenderManager#icon can be called.',
    { suffix: 'Falling back to synchronous loading of IconPool' },
  );
  return kaw.ui.requireSync<typeof IconPool>(name);
}

export default writeIcon;
