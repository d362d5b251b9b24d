import ObjectPath from '../../../../base/util/ObjectPath.ts';
import Resource from '../../../api/env/Resource.ts';
import type { PropertyTree } from '../../../framework/core/options.ts';
import type { UIConfig } from '../records.ts';

/** Gives a new configuration at each call. */
export interface ConfigProvider {
  instance(): PropertyTree;
}

const providers = new Map<string, ConfigProvider>();
const LANGUAGE_FOLDERS = 'kaw.viz.api.env.Language.loadPaths';

let assetsRoot = '../src';
let isRootGiven = false;

/** The default configurations of all controls, and the folder of what they load. */
const GlobalConfig = {
  DEFAULT_UICONFIG_TYPE_BUILDER: 'uiconfig-builder',
  DEFAULT_UICONFIG_TYPE_CHART: 'uiconfig-chart',
  DEFAULT_UICONFIG_TYPE_FEEDING: 'uiconfig-feeding',
  DEFAULT_UICONFIG_TYPE_FRAME: 'uiconfig-frame',
  DEFAULT_UICONFIG_TYPE_SWITCHBAR: 'uiconfig-switchbar',
  DEFAULT_UICONFIG_TYPE_FILTERBAR0: 'uiconfig-filterbar0',
  DEFAULT_UICONFIG_TYPE_FILTERBAR: 'uiconfig-filterbar',
  DEFAULT_UICONFIG_TYPE_CONTEXTMENU: 'uiconfig-contextmenu',
  DEFAULT_UICONFIG_TYPE_CUSTOMBUTTON: 'uiconfig-custombutton',
  DEFAULT_UICONFIG_TYPE_ANNOTATION: 'uiconfig-annotation',
  DEFAULT_UICONFIG_TYPE_ANNOTATIONCONTROL: 'uiconfig-annotationcontrol',
  DEFAULT_UICONFIG_TYPE_MAPBUILDER: 'uiconfig-mapbuilder',
  DEFAULT_UICONFIG_TYPE_PROPERTYEDITOR: 'uiconfig-propertyeditor',

  registerUIConfig(type: string | null | undefined, provider: ConfigProvider): void {
    if (type !== null && type !== undefined) {
      providers.set(type, provider);
    }
  },

  /** The configuration of the type, or those of all types where the type has none. */
  defaultUIConfig(type?: string | null): UIConfig {
    const provider = type ? providers.get(type) : undefined;
    if (provider?.instance) {
      return provider.instance();
    }
    const named = [...providers].filter(([name, { instance }]) => name && instance);
    return Object.fromEntries(named.map(([name, each]) => [name, each.instance()]));
  },

  /** With a folder, texts are looked for below it, too. Without one it answers the present folder. */
  defaultAssetsRoot(root?: string): string | undefined {
    if (root === undefined) {
      return isRootGiven ? assetsRoot : (findHostsRoot() ?? assetsRoot);
    }
    assetsRoot = root;
    isRootGiven = true;
    Resource.path(LANGUAGE_FOLDERS, [
      `${root}/locale/`,
      ...((Resource.path(LANGUAGE_FOLDERS) as string[] | undefined) ?? []),
    ]);
    return undefined;
  },
};

interface ServiceMetadata {
  customProperties?: { defaultAssetsRoot?: string };
  framework?: { bundleUrl?: string };
}

/** A host that loads the controls as a service says there where their files lie. */
function findHostsRoot(): string | undefined {
  const framework = ObjectPath.get<{ getServiceMetadata?(id: string): ServiceMetadata }>(
    'kaw.bi.framework',
  );
  try {
    const metadata = framework?.getServiceMetadata?.('kaw.viz.controls.common.config');
    const root = metadata?.customProperties?.defaultAssetsRoot;
    return root && `${metadata.framework?.bundleUrl}/${root}`;
  } catch {
    return undefined; // a host without this service
  }
}

export default GlobalConfig;
