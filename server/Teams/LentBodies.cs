/*
 * Works out which car body each member of the player's team lends, and handles the commands that
 * list, set and withdraw the player's own loan. A loan is no more than a part number in the
 * lender's membership document, so the body is looked up again on each read. Mates without a user
 * number have no such document; theirs comes from the machine of the person behind them. Lend and
 * TakeBack both end in Keep, which writes that number.
 */
namespace Tavrin.Server.Teams;

/// <summary>Bodies that the members of the player's team lend for PvP races.</summary>
public sealed class LentBodies(Request request)
{
    /// <summary>Numbers of the people's parts.</summary>
    private const long PeoplesParts = 1L << 51;

    private readonly Teams m_teams = request.Service<Teams>();

    /// <summary>
    /// The query is lazy, so each pass over it resolves the bodies anew. The player's own body is
    /// included; Find filters it out, List shows it.
    /// </summary>
    public IEnumerable<(TeamMate Mate, Item Body)> All =>
        from mate in m_teams.Get().Members
        let body = Of(mate)
        where body is not null
        select (mate, body);

    /// <summary>What a team mate lends; nothing for others and for the player's own body.</summary>
    public Item? Find(string profileId) =>
        All.FirstOrDefault(lent => lent.Mate.UserId != request.UserId && m_teams.ProfileOf(lent.Mate) == profileId).Body;

    private Item? Of(TeamMate mate)
    {
        // User number 0 marks a mate who is one of the server's people, not a player.
        if (mate.UserId != 0)
        {
            // A lent number under which the store finds no part counts as nothing lent.
            return request.Store.Find<PartDocument>(mate.UserId, m_teams.Of(mate.UserId).LentPart) is { } part
                ? request.Service<PartBox>().Record(part)
                : null;
        }
        // Every second one lends the body that sits on the own machine.
        Person person = request.Server.People.All[mate.Person];
        // An even Number lends, an odd one does not. A machine without a body setting gives null
        // as well.
        MachineParts? body =
            person.Number % 2 != 0
                ? null
                : request
                    .Server.People.Machine(person)
                    .machinePartsSettingList.Find(setting => setting.positionId == Definitions.PositionId.BODY)
                    ?.parts;
        if (body is null)
            return null;
        int skill = RaceTables.Default.DefaultBodySkill(body.partsId);
        // Share raises the rarity but does not lower it: 0.9 gives (int)4.5 = 4, so a body of
        // rarity 2 is lent as 4 and one of rarity 5 stays 5. The instance number depends on the
        // person alone and stays the same between calls.
        return new Item
        {
            itemId = body.partsId,
            rarity = Math.Max(body.rarity, Math.Clamp((int)(person.Share * 5), 1, 5)),
            instanceItemId = PeoplesParts + person.Number,
            quantity = 1,
            dressUpList = body.dressUpList,
            bodySkillList = skill > 0 ? [new BodySkillSlot { bodySkillId = skill }] : [],
        };
    }
}

/// <summary>Lending a body and taking it back.</summary>
public sealed class TeamRentalCommands : CommandGroup
{
    [Command("team/rental/list", Reads = true)]
    public ApiTavrinResponseTeamRentalList List(Request request, ApiTavrinRequestTeamRentalList body) =>
        new()
        {
            userRegistedBodyList =
            [
                .. request
                    .Service<LentBodies>()
                    .All.Select(lent => new UserRegistedBody
                    {
                        teamMember = new TeamMember
                        {
                            position = lent.Mate.Position,
                            userProfile = request.Service<TeamRecords>().Profile(lent.Mate),
                        },
                        registedBodyItem = lent.Body,
                    }),
            ],
        };

    [Command("team/rental/set")]
    public ApiTavrinResponseTeamRentalSet Lend(Request request, ApiTavrinRequestTeamRentalSet body)
    {
        request.Service<Teams>().Get();
        PartDocument part = request.Service<PartBox>().Get(body.instanceItemId);
        // Just a body with Storage 0 can be lent; either failure gives the same error.
        request.Require(
            ItemID.GetSubCategory(part.ItemId) == Definitions.Item.SUB_CATEGORY_PARTS_BODY && part.Storage == 0,
            ErrorCode.GAME_TEAM_NOT_FOUND_RENTALBODY
        );
        Keep(request, part.Id);
        return new ApiTavrinResponseTeamRentalSet();
    }

    [Command("team/rental/delete")]
    public ApiTavrinResponseTeamRentalDelete TakeBack(Request request, ApiTavrinRequestTeamRentalDelete body)
    {
        request.Service<Teams>().Get();
        // Zero stands for no loan.
        Keep(request, 0);
        return new ApiTavrinResponseTeamRentalDelete();
    }

    private static void Keep(Request request, long part)
    {
        // There is one slot per membership, so a new loan replaces the last.
        MembershipDocument membership = request.Service<Teams>().Membership;
        membership.LentPart = part;
        request.Store.Save(membership);
    }
}
