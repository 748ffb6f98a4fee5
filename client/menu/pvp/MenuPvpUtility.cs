using System.Collections;
using Tavrin.Client.GameData;

namespace Tavrin.Client.Menu;

public static partial class MenuPvpUtility
{
    /// <summary>Refreshes a table if it needs it and calls back when it stands, or when the refresh has failed.</summary>
    public static void UserDataSynchronizedWait(UserDataBase table, Action end)
    {
        CoroutineHelper.StartStaticCoroutine(Wait());

        IEnumerator Wait()
        {
            if (table.NeedsSynchronize() && !table.IsSynchronizing()) table.Synchronize();
            while (table.IsSynchronizing()) yield return null;
            end.SafeInvoke();
        }
    }
}
