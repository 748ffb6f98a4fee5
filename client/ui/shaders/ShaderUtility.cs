namespace Tavrin.Client.Ui;

/// <summary>The level of detail that all shaders share: a main level for the picture's quality and a sub level for what a scene leaves out.</summary>
public static class ShaderUtility
{
    private const string LevelProperty = "_DetailLevel";
    private const int Default = 600_250;
    private static int s_level = Default;

    public static int ComposeShaderLOD(int main, int sub) => main * 1000 + sub;
    public static void DecomposeShaderLOD(int value, out int main, out int sub) => (main, sub) = (value / 1000, value % 1000);
    public static int GetGlobalShaderLOD() => s_level;

    public static void SetGlobalShaderLOD(int value)
    {
        if (value < 0) return;
        s_level = value;
        App.Current.Drawing.Globals.SetFloat(LevelProperty, value);
    }
}
