/**
 * Knows the icons: their URIs, the characters that show them and the font that these belong to. An
 * icon URI is "kaw-icon://" and the name of the icon, after that of its collection and a "/" when the
 * icon isn't in the standard collection.
 */
import type { Control } from './Control.ts';
import type { Icon } from './Icon.ts';
import glyphs from './icons/glyphs.ts';
import { IconInfo } from './icons/IconInfo.ts';
import mimeTypes from './icons/mimeTypes.ts';

type ControlSettings = Record<string, unknown>;
type ImageClass<Image> = new (settings: ControlSettings) => Image;

const SCHEME = 'kaw-icon://';
const FONT_URL = 'kaw/ui/core/themes/base/fonts/KAW-icons.woff2';

/** Settings that callers hand over without knowing which control will come of them. */
const IMAGE_SETTINGS = ['activeSrc'];
const ICON_SETTINGS = [
  'useIconTooltip',
  'noTabStop',
  'size',
  'color',
  'backgroundColor',
  'activeColor',
  'activeBackgroundColor',
];

/** By path in lower case: icons are found however their names are written. */
let icons: Map<string, IconInfo> | undefined;
let fontFace: HTMLStyleElement | undefined;

const IconPool = {
  getIconURI(iconName: string, collection?: string | null): string {
    return SCHEME + toPath(iconName, collection);
  },

  isIconURI(uri: unknown): uri is string {
    return typeof uri === 'string' && uri.length > SCHEME.length && uri.startsWith(SCHEME);
  },

  getIconInfo,

  /** An icon for an icon URI. For any other, an instance of the image class if there is one. */
  createControlByURI<Image = Control>(
    settingsOrUri: ControlSettings | string,
    ImageControl?: ImageClass<Image>,
  ): Icon | Image | undefined {
    const settings = typeof settingsOrUri === 'string' ? { src: settingsOrUri } : settingsOrUri;
    if (IconPool.isIconURI(settings.src)) {
      const IconControl = kaw.ui.requireSync('kaw/ui/core/Icon');
      return new IconControl(without(settings, IMAGE_SETTINGS));
    }
    return ImageControl && new ImageControl(without(settings, ICON_SETTINGS));
  },

  /** Has the document know the icon font. Whoever asks for an icon's character needs not call this. */
  insertFontFaceStyle(): void {
    if (!fontFace?.isConnected) {
      fontFace = document.createElement('style');
      const url = kaw.ui.require.toUrl(FONT_URL);
      fontFace.textContent = `@font-face { font-family: "KAW-icons"; src: url("${url}") format("woff2"); }`;
      document.head.append(fontFace);
    }
  },

  getIconForMimeType(mimeType: string | null | undefined): string {
    return IconPool.getIconURI(mimeTypes.getIconName(mimeType ?? ''));
  },
};

/**
 * Answers undefined for an icon that no collection has. A bare name will do as well. Who can wait for
 * an icon asks in the mode "mixed", and may get a promise.
 */
function getIconInfo(
  uriOrName: string | null | undefined,
  collection?: string | null,
  mode?: 'sync',
): IconInfo | undefined;
function getIconInfo(
  uriOrName: string | null | undefined,
  collection: string | null | undefined,
  mode: 'mixed',
): IconInfo | Promise<IconInfo | undefined> | undefined;
function getIconInfo(
  uriOrName: string | null | undefined,
  collection?: string | null,
): IconInfo | undefined {
  if (!uriOrName) {
    return undefined;
  }
  IconPool.insertFontFaceStyle();
  icons ??= new Map(
    Object.entries(glyphs).map(([path, { content, suppressMirroring }]) => [
      path.toLowerCase(),
      new IconInfo(path, content, suppressMirroring),
    ]),
  );
  const path = IconPool.isIconURI(uriOrName)
    ? uriOrName.slice(SCHEME.length)
    : toPath(uriOrName, collection);
  return icons.get(path.toLowerCase());
}

function toPath(iconName: string, collection: string | null | undefined): string {
  return collection ? `${collection}/${iconName}` : iconName;
}

function without(settings: ControlSettings, names: string[]): ControlSettings {
  return Object.fromEntries(Object.entries(settings).filter(([name]) => !names.includes(name)));
}

export default IconPool;
