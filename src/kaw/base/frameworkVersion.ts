/** The version of the framework and of all its libraries. */
const frameworkVersion = '1.134.0';

export default frameworkVersion;
