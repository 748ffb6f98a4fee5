/*
 * Fills a simple home screen with the player's name, level, money and machine. When the scene is
 * ready it adds the footer and starts Show, which waits for three user tables and then writes the
 * labels once. Later changes to the tables are not followed.
 */
using System.Collections;
using Tavrin.Client.GameData;
using Tavrin.Client.Shell;

namespace Tavrin.Client.Menu;

/// <summary>Holds the place of the home screen: who plays, with how much, and with which machine.</summary>
[SceneBehaviour]
public sealed class HomeStandIn : Component
{
    [SceneData] private Label m_text_name = null!;
    [SceneData] private Label m_text_level = null!;
    [SceneData] private Label m_text_coin = null!;
    [SceneData] private Label m_text_star_coin = null!;
    [SceneData] private Label m_text_machine = null!;

    private SceneObject m_scene_object = null!;

    [CalledOnSceneInitializeEnd]
    private void OnInitializeEnd(SceneObject scene, object?[] args)
    {
        m_scene_object = scene;
        // The home button can be marked only once the footer scene has loaded, so this waits for
        // its OnLoadEnd.
        Footer.AddScene()?.OnLoadEnd.AddListener(_ => Footer.GetFacade()?.ChangeSelect(new Footer.ChangeSelectInfo(Footer.TopModeButtonType.Home)));
        StartRoutine(Show());
    }

    private IEnumerator Show()
    {
        UserDataBase[] tables = [UserDataHolder.UserInfo, UserDataHolder.ItemListMoney, UserDataHolder.MachineList];
        // Starts just the tables that need it; the loop below then waits frame by frame until all
        // three are ready, since the labels read from each.
        foreach (UserDataBase table in tables) if (table.NeedsSynchronize()) table.Synchronize();
        while (!Array.TrueForAll(tables, static table => table.IsSynchronized())) yield return null;
        m_text_name.Text = UserDataHolder.UserInfo.Body.name;
        m_text_level.Text = UserDataHolder.UserInfo.Body.level.ToString();
        m_text_coin.Text = UserDataHolder.ItemListMoney.Coin.ToCommaString();
        m_text_star_coin.Text = UserDataHolder.ItemListMoney.StarCoin.ToCommaString();
        // Without a machine at 0 the label stays empty.
        m_text_machine.Text = MenuUtility.GetMachine(0)?.name ?? "";
    }

    public void OnClickedButtonOption()
    {
        SoundUtility.PlayMenuSE_NORMALDECIDE();
        m_scene_object.OpenScene(SceneID.OptionTop);
    }
}
