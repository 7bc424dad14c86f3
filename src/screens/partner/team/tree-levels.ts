import { computed, shallowRef } from 'vue';

interface Person {
  guid: string;
}

interface TreeOptions<Who> {
  getFirstLevel: () => Who[] | undefined;
  fetchInvitees: (guid: string) => Promise<Who[] | undefined>;
  /** A tap on an open person closes it. */
  canClose?: boolean;
}

/** Columns of a tree. Each lists the people invited by the person opened in the column before. */
export function useTreeLevels<Who extends Person>({
  getFirstLevel,
  fetchInvitees,
  canClose = false,
}: TreeOptions<Who>) {
  const openBranches = shallowRef<{ guid: string; people: Who[] }[]>([]);
  /** The person whose invitees are loading. */
  const loadingPerson = shallowRef<{ depth: number; guid: string }>();
  const levels = computed(() => [getFirstLevel() ?? [], ...openBranches.value.map(({ people }) => people)]);
  const isOpen = (depth: number, { guid }: Person) => openBranches.value[depth]?.guid === guid;
  const isLoadingPerson = (depth: number, { guid }: Person) =>
    loadingPerson.value?.depth === depth && loadingPerson.value.guid === guid;

  /**
   * Opens the column of the people whom this person has invited, and returns them. With `canClose`, an open person is
   * closed instead. If the request fails, nothing changes.
   */
  async function openPerson(depth: number, { guid }: Person) {
    const currentRequest = (loadingPerson.value = { depth, guid });
    const people = await fetchInvitees(guid);
    if (loadingPerson.value !== currentRequest) return undefined;
    loadingPerson.value = undefined;
    if (!people) return undefined;
    const isClosing = canClose && isOpen(depth, { guid });
    openBranches.value = [...openBranches.value.slice(0, depth), ...(isClosing ? [] : [{ guid, people }])];
    return isClosing ? undefined : people;
  }
  return { levels, isOpen, isLoadingPerson, openPerson };
}
