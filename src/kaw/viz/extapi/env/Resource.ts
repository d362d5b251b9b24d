import Resource from '../../api/env/Resource.ts';

/** `kaw.viz.extapi.env.Resource`: extensions share the application's folders. */
export default Resource;
