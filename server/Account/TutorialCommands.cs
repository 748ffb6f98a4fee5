namespace Tavrin.Server.Account;

/// <summary>Lessons and the choice of the first kit.</summary>
public sealed class TutorialCommands : CommandGroup
{
    private static readonly Dictionary<int, int> s_kits = new()
    {
        [Definitions.Tutorial.DEFAULT_SELECT_MACHINE_1] = Definitions.Item.DEFAULT_MACHINE_1_ITEM_ID,
        [Definitions.Tutorial.DEFAULT_SELECT_MACHINE_2] = Definitions.Item.DEFAULT_MACHINE_2_ITEM_ID,
        [Definitions.Tutorial.DEFAULT_SELECT_MACHINE_3] = Definitions.Item.DEFAULT_MACHINE_3_ITEM_ID,
        [Definitions.Tutorial.DEFAULT_SELECT_MACHINE_4] = Definitions.Item.DEFAULT_MACHINE_4_ITEM_ID,
    };

    [Command("tutorial/clear")]
    public ApiTavrinResponseTutorialClear Clear(Request request, ApiTavrinRequestTutorialClear body)
    {
        List<SimpleItem> gifts = [];
        if (request.Player.Lessons.Remove(body.tutorialId))
        {
            request.Store.Save(request.Player);
            gifts.AddRange(m_lessons.Where(lesson => lesson.Id == body.tutorialId).SelectMany(lesson => lesson.Gift));
            request.Ledger.Give(gifts);
        }
        return new ApiTavrinResponseTutorialClear { addItemList = gifts };
    }

    /// <param name="Opens">The happening after which the lesson waits for the player; empty for those that wait from the beginning.</param>
    /// <param name="Ends">The happening that makes it needless.</param>
    private sealed record Lesson(int Id, string Opens, string Ends, int Detail, List<SimpleItem> Gift);

    private List<Lesson> m_lessons = [];

    public override void Start() =>
        m_lessons = [
            .. Server
                .Economy.Rows("player.lessons")
                .Select(row => new Lesson(
                    row.Int("tutorialId"),
                    row.Text("opens"),
                    row.Text("ends"),
                    row.Int("detail"),
                    row.Items("gift")
                )),
        ];

    /// <summary>Some lessons wait for their moment. And what a lesson teaches may be done while the game ends: then it doesn't come
    /// again.</summary>
    public override void Happened(Request request, Happening happening)
    {
        bool changed = false;
        foreach (Lesson lesson in m_lessons)
        {
            if (lesson.Ends == happening.Name && (lesson.Detail == 0 || lesson.Detail == happening.Detail))
                changed |= request.Player.Lessons.Remove(lesson.Id);
            if (lesson.Opens == happening.Name && request.Counters.Use("lesson:" + lesson.Id, Counters.Ever) == 1)
            {
                request.Player.Lessons.Add(lesson.Id);
                changed = true;
            }
        }
        if (changed)
            request.Store.Save(request.Player);
    }

    /// <summary>Without a list every lesson is skipped, but not the steps in which a player gets a machine and a name.</summary>
    [Command("tutorial/skip")]
    public ApiTavrinResponseTutorialSkip Skip(Request request, ApiTavrinRequestTutorialSkip body)
    {
        request.Player.Lessons.RemoveAll(lesson =>
            body.tutorialIds.Count > 0
                ? body.tutorialIds.Contains(lesson)
                : lesson is not (Definitions.Tutorial.MACHINE_SPACE_1_OPEN or Definitions.Tutorial.UPDATE_USER_NAME)
        );
        request.Store.Save(request.Player);
        return new ApiTavrinResponseTutorialSkip();
    }

    [Command("tutorial/machineSelect")]
    public ApiTavrinResponseTutorialMachineSelect ChooseKit(Request request, ApiTavrinRequestTutorialMachineSelect body)
    {
        request.Require(s_kits.TryGetValue(body.selectId, out int kit), ErrorCode.GAME_ITEM_NOT_FOUND);
        bool hasOne = request.Store.Any<MachineDocument>(request.UserId) || s_kits.Values.Any(id => request.Ledger.Held(id) > 0);
        if (!hasOne || request.Player.Lessons.Remove(FurtherKit(request.Player)))
        {
            request.Ledger.Give(kit, 1);
            request.Store.Save(request.Player);
        }
        return new ApiTavrinResponseTutorialMachineSelect();
    }

    /// <summary>The lesson that gives another kit now; 0 for none.</summary>
    private static int FurtherKit(PlayerDocument player) =>
        player.Level >= 3 && player.Lessons.Contains(Definitions.Tutorial.MACHINE_SPACE_2_OPEN) ? Definitions.Tutorial.MACHINE_SPACE_2_OPEN
        : player.Level >= 8 && player.Lessons.Contains(Definitions.Tutorial.MACHINE_SPACE_3_OPEN)
            ? Definitions.Tutorial.MACHINE_SPACE_3_OPEN
        : 0;
}
