/*
 * Ties fixed module ids to objects imported from the framework folders, as a plain table that does
 * no work of its own. When the engine starts, `startEngine` walks its entries and sets each value
 * under its id in the loader's classic context, before the queued registrations are handed over.
 * The values are the imported objects themselves, not copies, so a change made to one through
 * either engine shows in both.
 */
import AnalysisAxis from '../framework/chartmodel/description/AnalysisAxis.ts';
import DataContainer from '../framework/chartmodel/description/DataContainer.ts';
import DimensionLabels from '../framework/chartmodel/description/DimensionLabels.ts';
import MeasureValues from '../framework/chartmodel/description/MeasureValues.ts';
import MeasureValuesGroup from '../framework/chartmodel/description/MeasureValuesGroup.ts';
import feeder from '../framework/chartmodel/feed/feeder.ts';
import FlatTableInfoHandler from '../framework/chartmodel/info/FlatTableInfoHandler.ts';
import Handler from '../framework/chartmodel/info/Handler.ts';
import LangManager from '../framework/common/lang/LangManager.ts';
import Locale from '../framework/common/locale/Locale.ts';
import Logger from '../framework/common/log/Logger.ts';
import FunctionUtils from '../framework/common/util/FunctionUtils.ts';
import Maths from '../framework/common/util/Math.ts';
import oo from '../framework/common/util/oo.ts';
import env from '../framework/core/env.ts';

/** What both engines share, by the ids under which outside code knows it in the classic one. */
const sharedModules = {
  'kaw/viz/Locale': Locale,
  'kaw/viz/base/Logger': Logger,
  'kaw/viz/base/Math': Maths,
  'kaw/viz/base/utils/FunctionUtils': FunctionUtils,
  'kaw/viz/base/utils/oo': oo,
  'kaw/viz/data/description/AnalysisAxis': AnalysisAxis,
  'kaw/viz/data/description/DataContainer': DataContainer,
  'kaw/viz/data/description/DimensionLabels': DimensionLabels,
  'kaw/viz/data/description/MeasureValues': MeasureValues,
  'kaw/viz/data/description/MeasureValuesGroup': MeasureValuesGroup,
  'kaw/viz/data/feed/feeder': feeder,
  'kaw/viz/data/info/FlatTableInfoHandler': FlatTableInfoHandler,
  'kaw/viz/data/info/Handler': Handler,
  'kaw/viz/env': env,
  'kaw/viz/lang/langManager': LangManager,
};

/**
 * The ids are independent of the import paths: `kaw/viz/data/info/Handler` comes from
 * `framework/chartmodel/info/Handler.ts`. Moving a source file therefore changes only its import,
 * while renaming a key changes the id under which the module is set.
 */
export default sharedModules;
