/*
 * Keeps the look of the body in two places at once: on the model through BodyController, and in
 * the body part's dressUpList as pairs of type and value. Changes go to the model first and are
 * recorded only if it took them. Each recorded change is also copied into the setting last built,
 * so it does not count as a reason to rebuild. applyDressUp goes the other way and dresses a fresh
 * model from the record.
 */
using Tavrin.Protocol.Definitions;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.Race;

/// <summary>Colour, sticker, cut panels and their meshes: shown at once and written into the body's own record.</summary>
public sealed partial class MachineSettingBuilder
{
    public const int STYLING_MESH_REMOVER = 50_600_000;
    private const int COLOR_BASE = Definitions.Item.SUB_CATEGORY_ITEM_SPRAY,
        STICKER_BASE = Definitions.Item.SUB_CATEGORY_ITEM_STICKER,
        MESH_BASE = Definitions.Item.SUB_CATEGORY_ITEM_STYLING_MESH;
    /// <summary>
    /// Panels use 30 plus their index, so panel 2 is type 32. No entry means the panel is whole, 0
    /// means it is cut and empty, and another value is the item number of its mesh or the remover.
    /// </summary>
    private const long TYPE_COLOR = 10,
        TYPE_STICKER = 20,
        TYPE_LIGHTENING = 30;

    /// <summary>Changes of cut panels are drawn as ghosts.</summary>
    public bool IsLighteningEffectMode { get; private set; }

    private MachineParts? BodyParts => m_machine_setting?.machinePartsSettingList.Find(static s => s.positionId == PositionId.BODY)?.parts;

    /// <summary>Sprays and meshes carry the number of their colour.</summary>
    private static int convertItemIDtoColorTableID(long item_id, int base_id) =>
        item_id / 100_000 is COLOR_BASE or MESH_BASE ? (int)(item_id - base_id * 100_000L) : 0;

    /// <summary>
    /// The three digits above the last two must be 0: base * 100,000 + 12 gives sticker 12, while +
    /// 112 gives 0. Items of another category, or a machine without a body part, also give 0.
    /// </summary>
    private short convertItemIDtoStickerID(long item_id) =>
        item_id / 100_000 == STICKER_BASE && BodyParts is not null && item_id / 100 % 1000 == 0 ? (short)(item_id % 100) : (short)0;

    private long? getBodyDressUpData(long type) => BodyParts?.dressUpList?.Find(d => d.type == type)?.value;

    private void setBodyDressUpData(long type, long value)
    {
        if (BodyParts is not { } body)
            return;
        body.dressUpList ??= [];
        // An existing entry is overwritten, so a type is not listed twice.
        MachineDressUp? known = body.dressUpList.Find(d => d.type == type);
        if (known is null)
            body.dressUpList.Add(known = new MachineDressUp { type = type });
        known.value = value;
        NoteDressUpAsBuilt();
    }

    private void removeBodyDressUpData(long type)
    {
        if (BodyParts?.dressUpList is { } list && list.Find(d => d.type == type) is { } known)
            list.Remove(known);
        NoteDressUpAsBuilt();
    }

    /// <summary>The model has changed without a build. If that went unnoted, the undressed machine would count as standing already and
    /// never be built.</summary>
    private void NoteDressUpAsBuilt()
    {
        // In setting-only mode the built record is left alone. Otherwise it gets a deep clone, so
        // the two records do not share one list.
        if (
            !IsSettingOnly
            && m_prev_machine_setting?.machinePartsSettingList.Find(static s => s.positionId == PositionId.BODY)?.parts is { } built
        )
            built.dressUpList = BodyParts?.dressUpList.DeepClone() ?? [];
    }

    /// <summary>Dresses a newly built body.</summary>
    private void applyDressUp(BodyPartsController body, MachineParts parts)
    {
        // Reads the part that was passed in, not the current setting.
        long? Value(long type) => parts.dressUpList?.Find(d => d.type == type)?.value;
        body.ApplyColorAndSticker(
            convertItemIDtoColorTableID(Value(TYPE_COLOR) ?? 0, COLOR_BASE),
            convertItemIDtoStickerID(Value(TYPE_STICKER) ?? 0)
        );
        for (int i = 0; i < BodyPartsController.LighteningTargetCount; i++)
        {
            long? mesh = Value(TYPE_LIGHTENING + i);
            // The panel is cut before its mesh is attached. Panels without a mesh are detached
            // explicitly, so none is left over on the model.
            body.SetLightening(i, mesh is not null);
            if (mesh is not (null or 0 or STYLING_MESH_REMOVER))
                body.AttachMeshParts(i, convertItemIDtoColorTableID(mesh.Value, MESH_BASE));
            else
                body.DetachMeshParts(i);
        }
    }

    /// <summary>The sticker and meshes that were asked for last are on the body.</summary>
    public bool IsBodyDressed => BodyController is not { IsFinishedAttachRequest: false };

    public bool ChangeBodyColor(int color_item_id)
    {
        if (BodyController is not { } body)
            return false;
        // Success is judged by reading the colour back: a colour the body already has changes
        // nothing, so it is not recorded and false is returned.
        int before = body.BodyColorID;
        if (!IsSettingOnly)
            body.ApplyColorID(convertItemIDtoColorTableID(color_item_id, COLOR_BASE));
        if (body.BodyColorID == before)
            return false;
        setBodyDressUpData(TYPE_COLOR, color_item_id);
        return true;
    }

    /// <summary>
    /// With nothing recorded this is the first number of the spray category, which converts to
    /// colour 0.
    /// </summary>
    public int GetBodyColorID() => (int)(getBodyDressUpData(TYPE_COLOR) ?? COLOR_BASE * 100_000);

    public bool ChangeBodySticker(int sticker_item_id)
    {
        if (BodyController is not { } body)
            return false;
        short before = body.StickerID;
        if (!IsSettingOnly)
            body.ApplyStickerID(convertItemIDtoStickerID(sticker_item_id));
        if (body.StickerID == before)
            return false;
        setBodyDressUpData(TYPE_STICKER, sticker_item_id);
        return true;
    }

    public int GetBodyStickerID() => (int)(getBodyDressUpData(TYPE_STICKER) ?? STICKER_BASE * 100_000);

    public void BeginLighteningEffectMode() => IsLighteningEffectMode = true;

    public void RefreshLighteningEffectMode()
    {
        if (IsLighteningEffectMode)
            BodyController?.RemoveAllLighteningEffect();
    }

    public void EndLighteningEffectMode()
    {
        // Must run before the flag is cleared, because the refresh does nothing once the mode is
        // off.
        RefreshLighteningEffectMode();
        IsLighteningEffectMode = false;
    }

    private static bool IsPanel(int index) => index >= 0 && index < BodyPartsController.LighteningTargetCount;

    public bool SetToLighteningBody(int index, bool is_lightening)
    {
        if (BodyController is not { } body || !IsPanel(index))
            return false;
        // A hole that holds a mesh stays as it is.
        if (getBodyDressUpData(TYPE_LIGHTENING + index) is not (null or 0))
            return false;
        // Comparing the flags before and after shows whether the panel really changed; only then
        // is the record touched. The ghost is drawn either way.
        byte before = body.LighteningFlag;
        body.SetLightening(index, is_lightening);
        if (IsLighteningEffectMode)
            body.ApplyLighteningEffect(index);
        if (body.LighteningFlag == before)
            return false;
        if (is_lightening)
            setBodyDressUpData(TYPE_LIGHTENING + index, 0);
        else
            removeBodyDressUpData(TYPE_LIGHTENING + index);
        return true;
    }

    public bool IsLighteningBody(int index) => BodyController?.IsLightening(index) ?? false;

    public byte GetLighteningStatus() => BodyController?.LighteningFlag ?? 0;

    public bool SetMeshParts(int index, int mesh_item_id)
    {
        // A mesh needs a cut panel to fill.
        if (mesh_item_id < 0 || BodyController is not { } body || !IsPanel(index) || !body.IsLightening(index))
            return false;
        long previous = getBodyDressUpData(TYPE_LIGHTENING + index) ?? 0;
        // The old mesh comes off first to free the hole. If the new one cannot be attached, the
        // old one is put back and the record stays as it was.
        if (previous != 0 && !IsSettingOnly)
            body.DetachMeshParts(index);
        int color = convertItemIDtoColorTableID(mesh_item_id, MESH_BASE);
        // In setting-only mode the body is merely asked whether the mesh would fit. An item that
        // converts to colour 0 skips the attaching and leaves the hole cut and empty, recorded as
        // 0.
        if (color != 0 && !(IsSettingOnly ? body.CheckAttachMeshParts(index) : body.AttachMeshParts(index, color)))
        {
            if (previous != 0 && !IsSettingOnly)
                body.AttachMeshParts(index, convertItemIDtoColorTableID(previous, MESH_BASE));
            return false;
        }
        setBodyDressUpData(TYPE_LIGHTENING + index, color != 0 ? mesh_item_id : 0);
        return true;
    }

    /// <summary>
    /// Tells three states apart: the mesh's item number, the remover for a cut panel without a
    /// mesh, and 0 for a whole panel or no body.
    /// </summary>
    public int GetMeshPartsItemID(int index) =>
        getBodyDressUpData(TYPE_LIGHTENING + index) is { } value and not 0 ? (int)value
        : IsLighteningBody(index) ? STYLING_MESH_REMOVER
        : 0;

    public bool HasDriverLocator() => BodyController?.HasDriverLocator() ?? false;

    public bool HasDefaultCowlParts() => BodyController?.HasDefaultCowl() ?? false;

    public bool HasDefaultWingParts() => BodyController?.HasDefaultWing() ?? false;
}
