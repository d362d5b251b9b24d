import _Configuration from './config/_Configuration.ts';

/**
 * The configuration of the framework, as its modules read it:
 * `config.get({ name: 'kawUiAccessibility', type: config.Type.Boolean, defaultValue: true })`.
 */
const config = {
  get: _Configuration.get,
  getWritableInstance: _Configuration.getWritableInstance,
  Type: _Configuration.Type,
  _: _Configuration._,
};

export default config;
