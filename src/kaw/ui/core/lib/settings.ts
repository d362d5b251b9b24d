import type { BundleSettings } from '../_UrlResolver.ts';

/** What a library declares when its "library" module runs. */
export interface LibrarySettings {
  name: string;
  /** From 2 on the library registers its enumerations itself. */
  apiVersion?: number;
  version?: string;
  /** Names of the libraries that this one needs. */
  dependencies?: string[];
  /** Full names of data types and enumerations, interfaces, controls, and elements of other kinds. */
  types?: string[];
  interfaces?: string[];
  controls?: string[];
  elements?: string[];
  /** The library has no theme. */
  noLibraryCSS?: boolean;
  /** Settings for other libraries, by their names. */
  // biome-ignore lint/suspicious/noExplicitAny: each library has settings of its own
  extensions?: Record<string, any>;
  [setting: string]: unknown;
}

export interface LibraryManifest {
  'kaw.app'?: { applicationVersion?: { version?: string }; embeds?: string[] };
  'kaw.zt5'?: {
    dependencies?: { libs?: Record<string, { lazy?: boolean }> };
    library?: {
      i18n?: boolean | string | BundleSettings;
      extensions?: LibrarySettings['extensions'];
    };
  };
}

export interface Dependency {
  name: string;
}
