/** The records by which components are described, loaded and made. */
import type { Model } from '../../model/Model.ts';
import type { Component } from '../Component.ts';
import type { ComponentMetadata } from '../ComponentMetadata.ts';
import type { Json } from '../Manifest.ts';

export type ComponentReference = string | { name: string; url?: string; lazy?: boolean };

/** The token that makes a service's answers cacheable, by the name of the data source. */
export interface CacheTokens {
  dataSources?: Record<string, string>;
}

export interface ComponentConfig {
  /** Dotted, without ".Component". By default the id in the manifest. */
  name?: string | undefined;
  /** Where the modules of that name lie. */
  url?: string | undefined;
  /** The manifest, its URL, true for the one beside the class, or false for that of the class. */
  manifest?: Json | string | boolean | undefined;
  id?: string | undefined;
  async?: boolean | undefined;
  settings?: object | undefined;
  componentData?: Json | undefined;
  activeTerminologies?: string[] | undefined;
  /** What is known before the manifest is. */
  asyncHints?: { cacheTokens?: CacheTokens; components?: ComponentReference[] };
}

export interface LoadOptions {
  failOnError?: boolean;
  /** Models that can be made before the class is there are made while it loads. */
  createModels?: boolean;
  /** Loading ends before the class, and answers true. */
  preloadOnly?: boolean;
  activeTerminologies?: string[] | undefined;
}

/** What the factories hand to the constructor among the settings. */
export interface CreationSettings {
  componentData?: Json | undefined;
  _metadataProxy?: ComponentMetadata;
  _cacheTokens?: CacheTokens | undefined;
  _activeTerminologies?: string[] | undefined;
  _componentConfig?: ComponentConfig;
  _syncCreation?: boolean;
  _manifestModels?: Map<string, Model>;
}

export interface ComponentClass {
  new (id?: string | object, settings?: object): Component;
  getMetadata(): ComponentMetadata;
  collectRoutingClasses?(): object;
  isProxy?: boolean;
}

export interface Command {
  shortcut?: string;
  [member: string]: unknown;
}

export interface ModelDeclaration {
  dataSource?: string;
  /** Dotted name of the class. */
  type?: string;
  uri?: string;
  settings?: Json;
  preload?: boolean;
}

export interface DataSource {
  type?: string;
  uri?: string;
  settings?: DataSourceSettings;
}

/** Beside these, settings for the models of the service. */
export interface DataSourceSettings {
  odataVersion?: string;
  /** The data sources that have further annotations of the service. Later ones win. */
  annotations?: string[];
  [setting: string]: unknown;
}

/** A text names a data source. */
export type ModelSection = Record<string, ModelDeclaration | string>;
export type DataSourceSection = Record<string, DataSource>;

/** By the name of the model; the default model's is empty. */
export type ModelDeclarations = Record<string, ModelDeclaration & { type: string }>;

/** `settings` are the arguments of the constructor, or its only one. */
export type ModelConfigurations = Record<string, { type: string; settings?: unknown }>;
