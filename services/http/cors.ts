/**
 * Lets pages of any origin call the services and read their answers, by marking finished responses
 * and by answering preflights, which a browser may remember for an hour.
 */
const exposed = 'Content-Range, Content-Length, Content-Type, Date, Location, Preference-Applied';

/**
 * Changes the headers of the given response and returns that same object.
 */
export function allowOrigins(response: Response): Response {
  response.headers.set('access-control-allow-origin', '*');
  response.headers.set('access-control-expose-headers', exposed);
  return response;
}

/**
 * The requested names are echoed because "*" alone doesn't cover Authorization; hence the Vary
 * header.
 */
export const answerPreflight = (headers: Headers): Response =>
  new Response(null, {
    status: 204,
    headers: {
      'access-control-allow-origin': '*',
      'access-control-allow-methods': 'GET, HEAD, POST, PUT, PATCH, DELETE, OPTIONS',
      'access-control-allow-headers': headers.get('access-control-request-headers') ?? '*',
      'access-control-max-age': '3600',
      vary: 'Access-Control-Request-Headers',
    },
  });
