/** The library with which applications hand their filters and their state to one another. */
import enumOf, { type ValueOf } from '../../base/util/enumOf.ts';
import declareLibrary from '../../ui/core/lib/declareLibrary.ts';

const qoNavigationNamespace = 'kaw.qo.navigation';

const settings = {
  name: qoNavigationNamespace,
  dependencies: ['kaw.ui.core'],
  types: ['kaw.qo.navigation.SuppressionBehavior'],
  noLibraryCSS: true,
};

const FLAGS = { standard: 0, ignoreEmptyString: 1, raiseErrorOnNull: 2, raiseErrorOnUndefined: 4 };
const FLAG_NAMES: Record<number, string> = Object.fromEntries(
  Object.entries(FLAGS).map(([name, flag]) => [flag, name]),
);

const library = Object.assign(
  declareLibrary(settings, {
    NavType: ['initial', 'URLParams', 'xAppState', 'iAppState', 'hybrid'],
    /** What holds for a name that both the URL and the selection variant have. */
    ParamHandlingMode: ['SelVarWins', 'URLParamWins', 'InsertInSelOpt'],
  }),
  {
    qoNavigationNamespace,
    Mode: enumOf('ODataV2', 'ODataV4'),
    /** Flags that say what becomes of attributes without a value. Each number leads back to its name. */
    SuppressionBehavior: Object.assign({}, FLAGS, FLAG_NAMES),
  },
);

export type Mode = ValueOf<typeof library.Mode>;
export type NavType = ValueOf<typeof library.NavType>;
export type ParamHandlingMode = ValueOf<typeof library.ParamHandlingMode>;

export default library;
