/*
 * Looks up how race objects are coloured, how they turn and how they sound, in built-in tables
 * that the private properties fetch by name. The public getters pass on what a table says, and
 * most have a substitute for a missing one, such as white, 0 or a default value, while others
 * return null. Paint ids are split with RaceUtility's id helpers. CreateBodySticker goes another
 * way and requests its asset from a bundle, and ApplyMaterialPropertyBlock writes to renderers.
 */
namespace Tavrin.Client.Race;

/// <summary>Colours, turning parts, physics, special moves and the sounds of track pieces.</summary>
public static partial class ResourceUtility
{
    private static MaterialColorScriptableObject? MaterialColorTable => BuiltIn<MaterialColorScriptableObject>("MaterialColorTable");
    private static PGAnimDataScriptableObject? PGAnimData => BuiltIn<PGAnimDataScriptableObject>("PGAnimDataTable");
    private static SEDataScriptableObject? SEData => BuiltIn<SEDataScriptableObject>("SEDataTable");
    private static ShaderDecalTypeTable? ShaderDecalType => BuiltIn<ShaderDecalTypeTable>("DecalTypeTable");
    private static SpecialMoveDataScriptableObject? SpecialMoveTable =>
        BuiltIn<SpecialMoveDataScriptableObject>("SpecialMoveData", static table => table.Initialize());

    /// <summary>Both colours of a paint; its finish is their alpha.</summary>
    public static bool GetColor(int color_item_id, out Color color_1, out Color color_2)
    {
        // Set before the first return, so both colours are clear whenever the result is false.
        color_1 = color_2 = Color.Clear;
        if (MaterialColorTable is not { } table)
            return false;
        // Paint 12034 splits into material 12 and colour 34. The colour row gives the two colours
        // and the material row the alpha that both share, so one missing row fails the whole
        // lookup.
        RaceUtility.DecomposeColorID(color_item_id, out int material, out int color);
        if (table.FindColor(color) is not { } colors || table.FindMaterial(material) is not { } finish)
            return false;
        color_1 = colors.Color1.WithAlpha(finish.Alpha);
        color_2 = colors.Color2.WithAlpha(finish.Alpha);
        return true;
    }

    /// <summary>How a sticker lies on a paint.</summary>
    public static float ColorIDToDecalType(int color_item_id, bool is_holo_sticker)
    {
        // The division leaves the material part of the id, as the decal type doesn't depend on the
        // colour. Without the table the type is 2.
        float type = ShaderDecalType?.GetDecalType(color_item_id / RaceUtility.COLOR_ID_SPLIT) ?? 2;
        // A holo sticker changes type 2 alone, into 4; on other types it lies like a plain one.
        return is_holo_sticker && type == 2 ? 4 : type;
    }

    /// <summary>Number of the announcer's character that a colour stands for; 0 = none.</summary>
    public static int GetCharacterColor(int color_item_id) =>
        MaterialColorTable?.FindColor(color_item_id % RaceUtility.COLOR_ID_SPLIT)?.CharacterColor ?? 0;

    public static IHandle? CreateBodySticker(int body_item_id, byte sticker_pattern_id, short sticker_id, Action<IHandle>? on_finished)
    {
        // Only the model part of the body id goes into the path: body 20304506 with pattern 3 and
        // sticker 7 asks for 02/045/Stickers/03_7.asset. The sticker number isn't padded, unlike
        // the other two.
        RaceUtility.DecomposeID(body_item_id, out _, out _, out int model, out _);
        return RaceAssetBundleAdapter.RequestLoadAsset<EngineObject>(
            PartsBundleName,
            $"02/{model:D3}/Stickers/{sticker_pattern_id:D2}_{sticker_id:D1}.asset",
            on_finished
        );
    }

    /// <summary>Gives renderers their own values: all below, or only those that show one material.</summary>
    public static void ApplyMaterialPropertyBlock(GameObject target, PropertySet properties, string? material_name)
    {
        // Inactive objects are included, so parts that are hidden now show the right values once
        // they appear. An empty name matches every renderer; with a name, a renderer without a
        // material is passed over.
        foreach (Renderer renderer in target.GetComponentsInChildren<Renderer>(includeInactive: true))
            if (string.IsNullOrEmpty(material_name) || renderer.Material.OrNull()?.Name == material_name)
                renderer.Properties = properties;
    }

    /// <summary>
    /// A missing asset gives a new object with its initial values, so callers needn't check for
    /// null.
    /// </summary>
    public static CameraParameters GetCameraParams() => BuiltIn<CameraParameters>("CameraParameters") ?? new CameraParameters();

    /// <summary>
    /// Without the table this and the two getters below return the type's default value.
    /// </summary>
    public static RotationParameter GetWheelAnimData() => PGAnimData?.WheelAnimData ?? default;

    public static RotationParameter GetRollerAnimData() => PGAnimData?.RollerAnimData ?? default;

    public static RotationParameter GetSectionFanAnimData() => PGAnimData?.SectionFanAnimData ?? default;

    /// <summary>
    /// Unlike the getter below, this has no substitute: without the table callers get null.
    /// </summary>
    public static ResistanceShiftData? GetResistanceData() => SEData?.ResistanceData;

    public static SoundControlRatioData GetSoundControlRatioData() => SEData?.SoundControlRatio ?? new();

    public static SectionSEData? GetSectionSEData(SectionSEData.SE se_type) => SEData?.SectionSEList.Find(data => data.SEType == se_type);

    /// <summary>
    /// The cast keeps the lower 32 bits of the status, so flags above them play no part in the
    /// lookup.
    /// </summary>
    public static SpecialMoveData? GetSpecialMoveData(long short_cut_flag_status) => SpecialMoveTable?.GetData((int)short_cut_flag_status);

    /// <summary>
    /// 0 stands for a missing table here, so callers can't take it for a move that was found.
    /// </summary>
    public static int FindSpecialMoveID(AttachComponent component) => SpecialMoveTable?.FindSpecialMoveID(component) ?? 0;

    public static Color GetSpeedMapColor(short value) =>
        BuiltIn<SpeedMapColorTable>("SpeedMapColorTable")?.GetSpeedMapColor(value) ?? Color.White;

    /// <summary>
    /// Damage has the same type of table as speed, under another asset name, and so goes through
    /// the same lookup method.
    /// </summary>
    public static Color GetDamageMapColor(short value) =>
        BuiltIn<SpeedMapColorTable>("DamageMapColorTable")?.GetSpeedMapColor(value) ?? Color.White;
}
