/**
 * Where a session has ended, the page of a login comes with a success, and the server has taken nothing. It asks for
 * a password, or passes on to who does, by SAML or OAuth. Any other page may be the thanks for what was saved, and
 * what is no page may repeat what the user has typed.
 */
function isLoginPage(answer: unknown): boolean {
  return (
    typeof answer === 'string' &&
    /^\s*</.test(answer) &&
    /type=["']?password|SAMLRequest|response_type/i.test(answer)
  );
}

export default isLoginPage;
