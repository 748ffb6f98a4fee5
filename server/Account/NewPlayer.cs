namespace Tavrin.Server.Account;

/// <summary>What a player begins with. The first machine comes from the choice in the first lesson.</summary>
static class NewPlayer
{
    /// <summary>Lessons whose screens exist. The others count as done.</summary>
    static readonly int[] s_open_lessons =
    [
        Definitions.Tutorial.RACE_INTRODUCTION_1, Definitions.Tutorial.RACE_INTRODUCTION_2, Definitions.Tutorial.MACHINE_SPACE_1_OPEN, Definitions.Tutorial.UPDATE_USER_NAME,
        Definitions.Tutorial.COURSE_EDIT_GOTO_COURSE_EDIT, Definitions.Tutorial.COURSE_EDIT_FINISH_COURSE_EDIT, Definitions.Tutorial.COURSE_EDIT_FINISH_TUTORIAL,
        Definitions.Tutorial.MYCOURSE, Definitions.Tutorial.EDIT_CUP,
    ];

    public static void Make(Request request, string name)
    {
        ulong seed = Chance.Mix(request.Server.WorldSeed, "player", request.UserId);
        PlayerDocument player = new()
        {
            Owner = request.UserId,
            Name = name,
            Seed = seed,
            Since = request.Now,
            Lessons = [.. s_open_lessons],
            TrophyId = Definitions.Item.DEFAULT_ITEM_TROPHY_ID,
            PlateId = Definitions.Item.DEFAULT_ITEM_MY_PLATE_ID,
            ProfileId = FreeProfileId(request, seed),
        };
        player.Key = player.ProfileId;
        player.Stamina = new StaminaValue(StaminaRules.Max(player.Level), request.Now);
        request.Store.Save(player);
        request.Ledger.Give(request.Server.Economy.Items("player.start.items"));
    }

    /// <summary>Ten digits; those from 9000000001 on belong to computer players.</summary>
    static string FreeProfileId(Request request, ulong seed)
    {
        Chance chance = new(seed, "profile");
        while (true)
        {
            string id = (1_000_000_000 + (long)(chance.Next() % 8_000_000_000)).ToString();
            if (request.Store.FindKey<PlayerDocument>(id) is null)
            {
                return id;
            }
        }
    }
}
