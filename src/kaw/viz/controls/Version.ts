/** The version that saved packages name. Those of "1.0" have an older layout. */
const Version = { VERSION: '2.0' };

export default Version;
