/*
 * Maps dotted names to the values that `startEngine` walks in order and publishes twice: under
 * `kaw.viz`, and in the engine's own tree `__kaw_v3`. Plain records go to `kaw.viz` as copies,
 * while classes and other values go there as they are. The order of entries counts: 'api.env'
 * comes before 'api.env.Format' and its other children, so that its record is in place when they
 * are hung beneath it.
 */
import core from './api/core.ts';
import CrosstableDataset from './api/data/CrosstableDataset.ts';
import FlatTableDataset from './api/data/FlatTableDataset.ts';
import env from './api/env.ts';
import interaction from './api/interaction.ts';
import Appender from './api/log/Appender.ts';
import Layout from './api/log/Layout.ts';
import Logger from './api/log/Logger.ts';
import Viz from './api/metadata/Viz.ts';
import serialization from './api/serialization.ts';
import VERSION from './api/VERSION.ts';
import ColorLegend from './extapi/component/ColorLegend.ts';
import Title from './extapi/component/Title.ts';
import extensionCore from './extapi/core.ts';
import customization from './extapi/customization.ts';
import Language from './extapi/env/Language.ts';
import Locale from './extapi/env/Locale.ts';
import Resource from './extapi/env/Resource.ts';
import Template from './extapi/env/Template.ts';
import Flow from './extapi/Flow.ts';
import Data from './extapi/utils/Data.ts';

/** What the engine publishes, by the name under `kaw.viz`. */
const publicInterface: Record<string, unknown> = {
  'api.VERSION': VERSION,
  'api.core': core,
  'api.data.CrosstableDataset': CrosstableDataset,
  'api.data.FlatTableDataset': FlatTableDataset,
  'api.env': { globalSettings: env.globalSettings },
  'api.env.Format': env.Format,
  'api.env.Language': env.Language,
  'api.env.Locale': env.Locale,
  'api.env.Resource': env.Resource,
  'api.env.Template': env.Template,
  'api.interaction': interaction,
  'api.log.Appender': Appender,
  'api.log.Layout': Layout,
  'api.log.Logger': Logger,
  'api.metadata.Viz': Viz,
  'api.serialization': serialization,
  'extapi.Flow': Flow,
  'extapi.component.ColorLegend': ColorLegend,
  'extapi.component.Title': Title,
  'extapi.core': extensionCore,
  'extapi.customization': customization,
  'extapi.env.Language': Language,
  'extapi.env.Locale': Locale,
  'extapi.env.Resource': Resource,
  'extapi.env.Template': Template,
  'extapi.utils.Data': Data,
};

/**
 * After publishing, `startEngine` points `kaw.viz.extapi.env.Resource` at the Resource of
 * `api.env`. The entry 'extapi.env.Resource' is therefore what `__kaw_v3` holds, not what callers
 * find under `kaw.viz`.
 */
export default publicInterface;
