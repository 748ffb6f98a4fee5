/*
 * Builds and stores the document of a new player. Make takes the owner from the request, so the
 * request must already act for the new user. It derives a seed from the world's seed and that user
 * id, and FreeProfileId draws from the seed until it finds an id that is free.
 */
namespace Tavrin.Server.Account;

/// <summary>What a player begins with. The first machine comes from the choice in the first lesson.</summary>
internal static class NewPlayer
{
    public static void Make(Request request, string name)
    {
        ulong seed = Chance.Mix(request.Server.WorldSeed, "player", request.UserId);
        PlayerDocument player = new()
        {
            Owner = request.UserId,
            Name = name,
            Seed = seed,
            Since = request.Now,
            Lessons =
            [
                .. request
                    .Server.Economy.Rows("player.lessons")
                    .Where(row => row.Text("opens").Length == 0)
                    .Select(row => row.Int("tutorialId")),
            ],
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
    private static string FreeProfileId(Request request, ulong seed)
    {
        Chance chance = new(seed, "profile");
        while (true)
        {
            // Lies from 1000000000 to 8999999999, so below the numbers of computer players. A
            // taken id makes the loop draw again from the same chance.
            string id = (1_000_000_000 + (long)(chance.Next() % 8_000_000_000)).ToString();
            if (request.Store.FindKey<PlayerDocument>(id) is null)
                return id;
        }
    }
}
