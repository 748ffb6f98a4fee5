using System.Text.Json;

namespace Tavrin.Client.Shell;

/// <summary>Which sheets of sounds there are, in which files, and which sheet holds a cue.</summary>
public sealed class SoundManifest : EngineObject
{
    public sealed class CueSheetDefine
    {
        /// <summary>Loaded as long as a scene with one of these tags is.</summary>
        public SceneCategoryTagDefines[] m_use_scene_tags = [];
        public string m_bank_file = "";
    }

    public Dictionary<string, CueSheetDefine> CueSheetDefines { get; init; } = [];
    public Dictionary<int, string> IDCueCorrespondence { get; init; } = [];

    /// <summary>The files lie in downloaded bundles.</summary>
    public bool IsAssetBundle { get; init; } = true;
    public CueSheetDefine? this[string sheet] => CueSheetDefines.GetValueOrDefault(sheet);

    /// <summary>The sheets that ship with the game. Menu sounds are always at hand, the others come with the scenes that list or play
    /// them.</summary>
    public static SoundManifest CreateBuiltIn()
    {
        var manifest = new SoundManifest
        {
            Name = "BuiltIn",
            IsAssetBundle = false,
            CueSheetDefines = new Dictionary<string, CueSheetDefine>
            {
                [SoundStock.MENU_CUE_SHEET_NAME] = new()
                {
                    m_bank_file = "Sound/OutGame",
                    m_use_scene_tags = [SceneCategoryTagDefines.Resident],
                },
                [SoundStock.JINGLE_CUE_SHEET_NAME] = new() { m_bank_file = "Sound/Jingle" },
                ["BBSE"] = new() { m_bank_file = "Sound/BBSE" },
                ["VOICE"] = new() { m_bank_file = "Sound/VOICE" },
                ["VOICE_HERALD"] = new() { m_bank_file = "Sound/VOICE_HERALD" },
            },
        };
        // Each piece of music has a sheet of its own; several numbers may play the same one.
        foreach (
            (string number, string sheet) in JsonSerializer.Deserialize<Dictionary<string, string>>(
                App.Current.Assets.TryLoad<TextAsset>("Sound/Sheets")?.Text ?? "{}"
            )!
        )
        {
            manifest.IDCueCorrespondence[int.Parse(number)] = sheet;
            manifest.CueSheetDefines.TryAdd(sheet, new CueSheetDefine { m_bank_file = "Sound/" + sheet });
        }
        return manifest;
    }
}
