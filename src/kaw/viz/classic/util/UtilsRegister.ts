/** Helpers that parts of the engine leave for others, by name. */
const utils = new Map<string, unknown>();

const UtilsRegister = {
  register(key: string, value: unknown): void {
    utils.set(key, value);
  },

  unregister(key: string): void {
    utils.delete(key);
  },

  clear(): void {
    utils.clear();
  },

  get<T = unknown>(key: string): T | undefined {
    return utils.get(key) as T | undefined;
  },
};

export default UtilsRegister;
