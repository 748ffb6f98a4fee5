/*
 * Stores named sets of parts for a player and lists, renames and deletes them. A place is given by
 * type and slot, which IdOf checks and joins into the document's number; Register calls it
 * directly, Rename and Delete through Find. The number of slots comes from the economy settings in
 * Start, which has to run before any command.
 */
namespace Tavrin.Server.Garage;

/// <summary>A set of parts that the player keeps under a name. Id is type x 100 + slot.</summary>
public sealed class PresetDocument : Document
{
    /// <summary>
    /// The same type that is part of the number, kept separately so that List can group by it.
    /// </summary>
    public int Type { get; set; }
    public PartsPreset Preset { get; set; } = new();
}

/// <summary>Saved builds.</summary>
public sealed class PresetCommands : CommandGroup
{
    /// <summary>
    /// Counted in UTF-16 units; a name of exactly this length still passes.
    /// </summary>
    private const int LongestName = 20;
    private const int MostParts = 100;

    /// <summary>
    /// Stays 0 until Start has run, and IdOf would then accept no slot but 0.
    /// </summary>
    private int m_slots;

    public override void Start() => m_slots = Server.Economy.Int("player.presetSlots");

    /// <summary>
    /// Types without a preset don't appear, as the groups are formed from the stored documents.
    /// </summary>
    [Command("preset/presetList", Reads = true)]
    public ApiTavrinResponsePresetPresetList List(Request request) =>
        new()
        {
            slotMax = m_slots,
            presetList =
            [
                .. request
                    .Store.All<PresetDocument>(request.UserId)
                    .GroupBy(preset => preset.Type)
                    .Select(type => new PartsPresetList
                    {
                        presetTypeId = type.Key,
                        presetList = [.. type.Select(preset => preset.Preset)],
                    }),
            ],
        };

    [Command("preset/register")]
    public ApiTavrinResponsePresetRegister Register(Request request, ApiTavrinRequestPresetRegister body)
    {
        // The pattern also fails when the preset or its list of parts is null, so the lines below
        // can read the preset. Exactly 100 parts are still accepted.
        request.Require(body.presetDataList is { presetDataList.Count: <= MostParts }, ErrorCode.VALIDATION_ERROR);
        CheckName(request, body.presetDataList.presetName);
        long id = IdOf(request, body.presetTypeId, body.presetDataList.slot);
        // Only a request marked as new is stopped by an occupied place; otherwise the preset there
        // is replaced, because it has the same number.
        if (body.isNew && request.Store.Find<PresetDocument>(request.UserId, id) is not null) // kept on another device
            throw new Refusal(ErrorCode.GAME_PRESET_NOT_EXIST, "This place isn't free any more. ");
        request.Store.Save(
            new PresetDocument
            {
                Owner = request.UserId,
                Id = id,
                Type = body.presetTypeId,
                Preset = body.presetDataList,
            }
        );
        return new ApiTavrinResponsePresetRegister();
    }

    [Command("preset/updatePresetName")]
    public ApiTavrinResponsePresetUpdatePresetName Rename(Request request, ApiTavrinRequestPresetUpdatePresetName body)
    {
        CheckName(request, body.presetName);
        PresetDocument preset = Find(request, body.presetTypeId, body.slot);
        preset.Preset.presetName = body.presetName;
        request.Store.Save(preset);
        return new ApiTavrinResponsePresetUpdatePresetName();
    }

    [Command("preset/delete")]
    public ApiTavrinResponsePresetDelete Delete(Request request, ApiTavrinRequestPresetDelete body)
    {
        // Find comes first, so deleting an empty place is refused and doesn't pass silently.
        request.Store.Delete(Find(request, body.presetTypeId, body.slot));
        return new ApiTavrinResponsePresetDelete();
    }

    private PresetDocument Find(Request request, int type, int slot) =>
        request.Store.Find<PresetDocument>(request.UserId, IdOf(request, type, slot)) ?? throw new Refusal(ErrorCode.GAME_PRESET_NOT_EXIST);

    private long IdOf(Request request, int type, int slot)
    {
        // Two digits are left for the slot, so type 3 and slot 7 give 307. The configured number
        // of slots must stay below 100: slot 100 of type 1 would be 200, the same as slot 0 of
        // type 2.
        request.Require(type is >= 0 and < 100 && slot >= 0 && slot <= m_slots, ErrorCode.GAME_PRESET_NOT_EXIST);
        return type * 100 + slot;
    }

    private static void CheckName(Request request, string name)
    {
        // Length is checked first, so a name that is too long gets that error even if its
        // characters are wrong too.
        request.Require(name.Length <= LongestName, ErrorCode.GAME_PRESET_NAME_LENGTH_ERROR);
        request.Require(Texts.IsName(name), ErrorCode.GAME_PRESET_NAME_ERROR);
    }
}
