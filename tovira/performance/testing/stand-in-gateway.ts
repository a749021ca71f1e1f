import { COMPANIES, demoUser } from '@stand-ins/records';
import { withOtherTypeNames, type GraphQlPart } from '@stand-ins/servers/gateway/graphql-part';
import { PEOPLE, performanceId } from '@stand-ins/servers/gateway/performance/people';
import { refusal, type FakeGateway } from '@tovira/testing';
import { buildSchema, graphql, type GraphQLObjectType } from 'graphql';

export const idOf = (userName: string): string => performanceId(demoUser(COMPANIES, userName).user);

/** Answers a page's GraphQL operations with the stand-in server's own schema and records. */
export class StandInGateway {
  private readonly schema;
  private readonly refused = new Set<string>();
  private readonly lost = new Set<string>();
  private readonly held = new Map<string, Promise<void>>();

  constructor(
    areas: { performance: GraphQlPart }[],
    public userName: string,
  ) {
    const parts = withOtherTypeNames([PEOPLE, ...areas.map(({ performance }) => performance)]);
    this.schema = buildSchema(parts.map(part => part.typeDefs).join('\n'));
    for (const [type, resolvers] of parts.flatMap(part => Object.entries(part.resolvers ?? {}))) {
      const fields = (this.schema.getType(type) as GraphQLObjectType).getFields();
      for (const [name, resolve] of Object.entries(resolvers)) Object.assign(fields[name], { resolve });
    }
  }

  /** For `server` of `openPage`. */
  readonly connect = (server: FakeGateway) =>
    server.on<{ operationName: string; query: string; variables: Record<string, unknown> }>(
      'POST',
      '/performance/graphql',
      async ({ body: { operationName, query, variables } }) => {
        await this.held.get(operationName);
        if (this.refused.has(operationName)) return refusal(500);
        const answer = await this.ask(this.userName, query, variables);
        return this.lost.delete(operationName) ? refusal(0) : answer;
      },
    );

  /** Runs an operation for somebody on another device. */
  ask(userName: string, source: string, variableValues?: Record<string, unknown>) {
    return graphql({ schema: this.schema, source, variableValues, contextValue: demoUser(COMPANIES, userName) });
  }

  /** Lasts until the returned function is called. */
  refuse(operationName: string): () => void {
    this.refused.add(operationName);
    return () => this.refused.delete(operationName);
  }

  /** The next such operation is carried out, but the connection breaks before the response. */
  loseAnswer(operationName: string): void {
    this.lost.add(operationName);
  }

  /** Holds back the response until the returned function is called. */
  hold(operationName: string): () => void {
    let release!: () => void;
    this.held.set(operationName, new Promise(resolve => (release = resolve)));
    return release;
  }
}

/** Presses a button of the action sheet or toast that is about to open. */
export async function pressIn(overlay: 'ion-action-sheet' | 'ion-alert' | 'ion-toast', label: string): Promise<void> {
  const button = await vi.waitFor(() => {
    const buttons = [...document.querySelectorAll(`${overlay}:not(.overlay-hidden)`)].flatMap(host => [
      ...(host.shadowRoot ?? host).querySelectorAll('button'),
    ]);
    const found = buttons.find(({ textContent }) => textContent?.trim() === label);
    if (!found) throw new Error(`No ${overlay} offers "${label}".`);
    return found;
  });
  button.click();
}
