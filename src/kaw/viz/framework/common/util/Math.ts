/** The mathematics under the module name by which chart extensions ask for it. */
export default Math;
