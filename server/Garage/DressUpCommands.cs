/*
 * Changes how a body part looks by editing the list of type and value entries on its PartDocument.
 * Paint, Stick and Close all end in Put, which checks the item, uses it up where needed and swaps
 * the entry of that type. Cut works differently: it pays the price of a cut and adds a new entry
 * with the plain mesh, which Close can later replace. Start has to fill the table of cuts first,
 * since List and Cut read it.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Server.Garage;

/// <summary>Colour, stickers and cut panels of a body.</summary>
public sealed class DressUpCommands : CommandGroup
{
    private const int Colour = Definitions.DressUp.DRESS_UP_TYPE_COLOR;
    private const int Sticker = Definitions.DressUp.DRESS_UP_TYPE_STICKER;
    private const int FirstCut = Definitions.DressUp.DRESS_UP_TYPE_LIGHTENING_1;
    private const int LastCut = Definitions.DressUp.DRESS_UP_TYPE_LIGHTENING_4;

    /// <summary>What a fresh cut holds: no mesh.</summary>
    private const int PlainMesh = 50600000;

    /// <summary>Factory colour, factory sticker, no mesh: always at hand.</summary>
    private static readonly int[] s_never_used_up = [50400000, 50500000, PlainMesh];

    /// <summary>
    /// Filled once by Start and only read afterwards. While it is empty, Cut finds no matching type
    /// and refuses every request.
    /// </summary>
    private List<DressUp> m_cuts = [];

    public override void Start() =>
        m_cuts = [
            .. Server
                .Economy.Rows("dressUp.lightening")
                .Select(row => new DressUp
                {
                    type = row.Int("type"),
                    requireLevel = row.Int("requiredLevel"),
                    consumeItemList = row.Items("consumeItemList"),
                }),
        ];

    /// <summary>
    /// The table of cuts is the same for every body; only the limit depends on the item asked for.
    /// This takes an item id, where the other commands take the id of an owned part.
    /// </summary>
    [Command("dressUp/dressUpList", Reads = true)]
    public ApiTavrinResponseDressUpDressUpList List(Request request, ApiTavrinRequestDressUpDressUpList body) =>
        new() { dressUpList = m_cuts, lighteningLimit = CutsOf(body.itemId) };

    [Command("dressUp/coloring")]
    public ApiTavrinResponseDressUpColoring Paint(Request request, ApiTavrinRequestDressUpColoring body) =>
        new() { dressUpList = Put(request, body.instanceItemId, Colour, body.consumeItemId, Definitions.Item.SUB_CATEGORY_ITEM_SPRAY) };

    [Command("dressUp/sticker")]
    public ApiTavrinResponseDressUpSticker Stick(Request request, ApiTavrinRequestDressUpSticker body) =>
        new() { dressUpList = Put(request, body.instanceItemId, Sticker, body.consumeItemId, Definitions.Item.SUB_CATEGORY_ITEM_STICKER) };

    [Command("dressUp/stylingMesh")]
    public ApiTavrinResponseDressUpStylingMesh Close(Request request, ApiTavrinRequestDressUpStylingMesh body)
    {
        // These checks belong here because Put adds an entry for whatever type it is given:
        // without them a mesh could open a cut that was never paid for.
        PartDocument part = Body(request, body.instanceItemId);
        request.Require(
            IsCut(body.dressUpType) && part.DressUp.Exists(entry => entry.type == body.dressUpType),
            ErrorCode.GAME_DRESS_UP_UNKNOWN_CATEGORY
        );
        return new ApiTavrinResponseDressUpStylingMesh
        {
            dressUpList = Put(
                request,
                body.instanceItemId,
                body.dressUpType,
                body.consumeItemId,
                Definitions.Item.SUB_CATEGORY_ITEM_STYLING_MESH
            ),
        };
    }

    [Command("dressUp/lightening")]
    public ApiTavrinResponseDressUpLightening Cut(Request request, ApiTavrinRequestDressUpLightening body)
    {
        PartDocument part = Body(request, body.instanceItemId);
        // An unknown type gives null and is refused with the same code as a cut the body already
        // has.
        DressUp? cut = m_cuts.Find(cut => cut.type == body.dressUpType);
        request.Require(
            cut is not null && !part.DressUp.Exists(entry => entry.type == body.dressUpType),
            ErrorCode.GAME_DRESS_UP_LIGHTENING_NOT_EXEC
        );
        request.Require(request.Player.Level >= cut.requireLevel, ErrorCode.GAME_DRESS_UP_LIGHTENING_NOT_EXEC);
        // Colour and sticker entries don't count towards the limit. With a limit of 2, a second
        // cut passes as 1 < 2 and a third fails as 2 < 2.
        request.Require(
            part.DressUp.Count(entry => IsCut(entry.type)) < CutsOf(part.ItemId),
            ErrorCode.GAME_DRESS_UP_LIGHTENING_EXEC_LIMIT
        );
        // Paid only after type, level and limit have passed, so a refused cut costs nothing.
        request.Ledger.Pay(cut.consumeItemList);
        part.DressUp.Add(new MachineDressUp { type = body.dressUpType, value = PlainMesh });
        request.Store.Save(part);
        request.Happenings.Raise("dressedUp", detail: PlainMesh);
        return new ApiTavrinResponseDressUpLightening { dressUpList = part.DressUp };
    }

    private static List<MachineDressUp> Put(Request request, long partId, int type, int itemId, int subCategory)
    {
        PartDocument part = Body(request, partId);
        // Ties the item to the command, so that a sticker can't be stored as a colour or a spray
        // as a mesh.
        request.Require(ItemID.GetSubCategory(itemId) == subCategory, ErrorCode.GAME_DRESS_UP_USE_ITEM_PERMISSION_ERROR);
        if (part.DressUp.Exists(entry => entry.type == type && entry.value == itemId))
            return part.DressUp; // another device was faster: nothing is used up for the same look
        // Applies to the factory items as well: they aren't used up below, but the ledger must
        // still hold them.
        request.Require(request.Ledger.Held(itemId) > 0, ErrorCode.GAME_DRESS_UP_USE_ITEM_NOT_FOUND);
        if (!s_never_used_up.Contains(itemId))
            request.Ledger.Pay(itemId, 1);
        // Removing before adding keeps a single entry for each type. The item that was there
        // before isn't given back.
        part.DressUp.RemoveAll(entry => entry.type == type);
        part.DressUp.Add(new MachineDressUp { type = type, value = itemId });
        request.Store.Save(part);
        request.Happenings.Raise("dressedUp", detail: itemId);
        return part.DressUp;
    }

    private static PartDocument Body(Request request, long partId)
    {
        // Every command that changes a part loads it through here, so parts other than bodies are
        // turned away before any payment.
        PartDocument part = request.Service<PartBox>().Get(partId);
        request.Require(
            ItemID.GetSubCategory(part.ItemId) == Definitions.Item.SUB_CATEGORY_PARTS_BODY,
            ErrorCode.GAME_DRESS_UP_UNKNOWN_CATEGORY
        );
        return part;
    }

    /// <summary>
    /// Relies on the cut types being one unbroken run of numbers; a type of another kind placed
    /// between the two would count as a cut.
    /// </summary>
    private static bool IsCut(long type) => type is >= FirstCut and <= LastCut;

    /// <summary>
    /// A body without a master row has a limit of 0 and can't be cut at all.
    /// </summary>
    private int CutsOf(int bodyId) => Server.Masters.Find<ItemBodyParamMaster>(bodyId)?.lighteningLimit ?? 0;
}
