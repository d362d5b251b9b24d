import StandardTemplate from '../../../extapi/env/Template.ts';

const { get, current, getPackage, isRegistered, addListener, removeListener } = StandardTemplate;

/** The registered templates, which the classic interface only lets read. */
const Template = { get, current, getPackage, isRegistered, addListener, removeListener };

export default Template;
