namespace Tavrin.Client.Ui;

/// <summary>What the words in a talk's picture tags stand for: places and sounds.</summary>
public sealed class AdventureDescription : EngineObject
{
    [SceneData]
    public sealed class BackgroundDescription
    {
        public string token = "",
            img_name = "";
    }

    [SceneData]
    public sealed class SEDescription
    {
        public string token = "";
        public int se_id;
    }

    [SceneData]
    private BackgroundDescription[] m_bg_description_dictionary = [];

    [SceneData]
    private BackgroundDescription[] m_home_dictionary = [];

    [SceneData]
    private SEDescription[] m_se_description_dictionary = [];

    public bool GetBgDescription(string key, out string picture)
    {
        BackgroundDescription? found = Array.Find(m_bg_description_dictionary, d => d.token == key);
        picture = found?.img_name ?? "";
        return found is not null;
    }

    /// <summary>Where somebody is found who isn't said to be elsewhere; empty for a stranger.</summary>
    /// <param name="image">The picture of the one who speaks, such as wren-explain.</param>
    public string GetHome(string image) =>
        Array.Find(m_home_dictionary, d => image.StartsWith(d.token, StringComparison.Ordinal))?.img_name ?? "";

    public bool GetSEDescription(string key, out int cue)
    {
        SEDescription? found = Array.Find(m_se_description_dictionary, d => d.token == key);
        cue = found?.se_id ?? -1;
        return found is not null;
    }
}
