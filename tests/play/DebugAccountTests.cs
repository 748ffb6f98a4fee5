/*
 * Checks that logging in twice gives the same account and starting anew gives another, and that
 * user and master data are there afterwards.
 */
using Tavrin.Engine;

namespace Tavrin.Tests.Play;

public sealed class DebugAccountTests : IDisposable
{
    private readonly RunningGame m_game = new();

    public void Dispose() => m_game.Dispose();

    [Fact]
    public void The_launcher_makes_an_account_keeps_it_and_makes_another()
    {
        uint first = Run(DebugAccount.LogIn());
        Assert.Equal(first, Run(DebugAccount.LogIn()));
        Assert.NotEqual(first, Run(DebugAccount.StartAnew()));

        UserDataHolder.UserInfo.Synchronize();
        m_game.FramesUntil(() => UserDataHolder.UserInfo.IsSynchronized());
        Assert.NotEmpty(MasterDataHolder.Item!.MASTER_DATA_ID!);
    }

    /// <summary>
    /// Runs the routine to its end and returns the ID from the stored account record, which is read
    /// only once the login is confirmed.
    /// </summary>
    private uint Run(System.Collections.IEnumerator work)
    {
        Routine routine = m_game.App.Routines.Start(work);
        m_game.FramesUntil(() => routine.IsOver);
        Assert.True(HTTPQueue.IsLogIn);
        return HTTPQueue.GetAccountRecord()!.ID;
    }
}
