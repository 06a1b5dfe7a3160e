import type { JsonRecord } from '@/core/text';
import { createServer, type ServerOptions } from './app';
import { CHEAP_PASSWORD_COST } from './auth/passwords';
import type { OutboundMessage } from './outbox';

// biome-ignore lint/suspicious/noExplicitAny: tests look into answers of every shape
type Answer = { status: number; body: any; headers: Headers };

/** A real server on a port of its own, and a hand to call it with. */
export async function startTestServer(options: ServerOptions = {}) {
  const server = await createServer({ passwordCost: CHEAP_PASSWORD_COST, ...options });
  const url = await server.listen();
  let people = 0;

  async function call(method: string, path: string, body?: unknown, token?: string): Promise<Answer> {
    const answer = await fetch(url + path, {
      method,
      headers: {
        ...(body !== undefined && { 'Content-Type': 'application/json' }),
        ...(token && { Authorization: `Bearer ${token}` }),
      },
      body: body === undefined ? undefined : JSON.stringify(body),
    });
    const text = await answer.text();
    return { status: answer.status, headers: answer.headers, body: text ? JSON.parse(text) : undefined };
  }

  async function lastMessage(target: string): Promise<OutboundMessage | undefined> {
    const { messages } = (await call('GET', '/local/outbox')).body as { messages: OutboundMessage[] };
    return messages.find((message) => message.target === target);
  }

  return {
    ...server,
    url,
    call,
    /** The code that the owner of the address has just received. */
    codeFor: async (target: string) => (await lastMessage(target))?.code ?? null,
    lastMessage,
    /** A new person with a password, signed in. */
    async signUp(more: JsonRecord = {}) {
      people++;
      const name = `student${people}`;
      const answer = await call('POST', '/auth/register', {
        ...registration,
        email: name,
        password: 'quiet-pond',
        ...more,
      });
      if (answer.status !== 200) throw new Error(JSON.stringify(answer.body));
      return { name, token: answer.body.token as string, user: answer.body.user as { id: string } };
    },
  };
}

/** What the app sends along with every registration. */
export const registration = {
  displayName: '小林',
  agreedToTerms: true,
  consentAdult: true,
  birthYear: 2001,
  birthMonth: 4,
};
