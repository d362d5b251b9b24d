/*
 * Collects the objects of the engine in one flat table, from dotted name to value. The keys are
 * plain strings and do not nest: the record under "api.env" holds only globalSettings, and
 * "api.env.Format" is an entry of its own. What comes from the api and extapi folders beside this
 * engine's is put into new records, while the engine's own objects are entered as they are. The
 * copies are shallow and made once, when the module is evaluated, so a member added to a source
 * object later does not appear in its copy.
 */
import Language from '../api/env/Language.ts';
import Template from '../api/env/Template.ts';
import env from '../api/env.ts';
import Appender from '../api/log/Appender.ts';
import Layout from '../api/log/Layout.ts';
import ExtensionLanguage from '../extapi/env/Language.ts';
import ExtensionLocale from '../extapi/env/Locale.ts';
import Data from '../extapi/utils/Data.ts';
import core from './api/core.ts';
import ApiCrosstableDataset from './api/data/CrosstableDataset.ts';
import ApiFlatTableDataset from './api/data/FlatTableDataset.ts';
import Format from './api/env/Format.ts';
import Locale from './api/env/Locale.ts';
import Resource from './api/env/Resource.ts';
import interaction from './api/interaction.ts';
import Logger from './api/log/Logger.ts';
import FeedManifests from './api/manifest/Feed.ts';
import VizManifests from './api/manifest/Viz.ts';
import serialization from './api/serialization.ts';
import CrosstableDataset from './data/CrosstableDataset.ts';
import FlatTableDataset from './data/FlatTableDataset.ts';
import CTB2TBConvertUtil from './data/utils/CTB2TBConvertUtil.ts';
import extensionCore from './extapi/core.ts';
import ExtensionTemplate from './extapi/env/Template.ts';
import Flow from './extapi/Flow.ts';
import ExtensionFeeds from './extapi/manifest/Feed.ts';
import publicRegistry from './manifests/publicRegistry.ts';
import ManifestRegister from './manifests/util/ManifestRegister.ts';
import registrationQueue from './registrationQueue.ts';

/**
 * What the classic engine publishes, by its name. All records are the engine's own: who waits for both
 * engines tells them apart by that.
 */
const publicInterface: Record<string, unknown> = {
  'api.core': core,
  'api.data.CrosstableDataset': ApiCrosstableDataset,
  'api.data.FlatTableDataset': ApiFlatTableDataset,
  'api.env': { globalSettings: env.globalSettings },
  'api.env.Format': Format,
  'api.env.Language': { ...Language },
  'api.env.Locale': Locale,
  'api.env.Resource': Resource,
  'api.env.Template': { ...Template },
  'api.interaction': interaction,
  'api.log.Appender': { ...Appender },
  'api.log.Layout': { ...Layout },
  'api.log.Logger': Logger,
  'api.manifest.Feed': FeedManifests,
  'api.manifest.Viz': VizManifests,
  'api.serialization': serialization,
  core,
  'data.CrosstableDataset': CrosstableDataset,
  'data.FlatTableDataset': FlatTableDataset,
  'data.utils.CTB2TBConvertUtil': CTB2TBConvertUtil,
  'extapi.Flow': Flow,
  'extapi.core': extensionCore,
  'extapi.env.Language': { ...ExtensionLanguage },
  'extapi.env.Locale': { ...ExtensionLocale },
  'extapi.env.Resource': Resource,
  'extapi.env.Template': ExtensionTemplate,
  'extapi.manifest.Feed': ExtensionFeeds,
  'extapi.manifest.Module': registrationQueue.module,
  'extapi.manifest.Viz': registrationQueue.viz,
  'extapi.utils.Data': { ...Data },
  manifest: publicRegistry,
  'manifests.util.ManifestRegister': ManifestRegister,
};

/**
 * Importers share this one table. Both Resource entries hold the same object, so a change made
 * through "api.env.Resource" also shows under "extapi.env.Resource". The three core entries, by
 * contrast, come from three different modules and cannot stand in for each other.
 */
export default publicInterface;
