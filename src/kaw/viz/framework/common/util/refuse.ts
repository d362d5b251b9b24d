import LangManager from '../lang/LangManager.ts';
import FunctionUtils from './FunctionUtils.ts';

/** Logs and throws the engine's text of this key, filled with the values. */
function refuse(key: string, ...values: unknown[]): never {
  return FunctionUtils.error(LangManager.get(key), ...values);
}

export default refuse;
