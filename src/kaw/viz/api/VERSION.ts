/** The engine's version, which saved charts carry. */
export default '6.10.0';
