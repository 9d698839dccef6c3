import { createServer } from 'node:http';
import { answerRequest } from './answerRequest.mjs';
import { handler } from './handler';

const port = Number(process.env.PORT || 4180);

// Only this machine can reach the service. The pages' web server hands on requests below `/api/`.
createServer((request, response) => {
  answerRequest(handler, request, response).catch(() => response.writeHead(400).end());
}).listen(port, '127.0.0.1', () => {
  console.log(`Tavrin's web service answers at http://127.0.0.1:${port}`);
});
