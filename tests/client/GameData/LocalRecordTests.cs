/*
 * Checks what the client writes to the device by saving it, dropping what is held in memory and
 * loading it again. Settings, the account, reminders and caches are covered, along with damaged,
 * missing and unwritable files. Saves through LocalFileWriter finish over later frames, so a test
 * calls Saved() before it forgets the data or looks at files. The settings, the caches and the
 * base time are reached through static members, so the constructor and Dispose clear the settings,
 * and tests that move the clock put it back.
 */
using Tavrin.Engine;
using Tavrin.Protocol.Records;

namespace Tavrin.Tests.Client.GameData;

/// <summary>What the device keeps: settings, the account, small caches.</summary>
public sealed class LocalRecordTests : ClientTest
{
    /// <summary>
    /// xUnit builds a new instance for each test case, while LocalData is static; forgetting it
    /// here keeps one case's settings from reaching the next. The two components come first and get
    /// two frames to start.
    /// </summary>
    public LocalRecordTests()
    {
        new GameObject("resident").AddComponent<ExceptionBoardHolder>();
        new GameObject("device").AddComponent<AndroidPluginBridge>();
        Frames(2);
        LocalData.Forget();
    }

    public override void Dispose()
    {
        DataAsset.ReleaseAll();
        LocalData.Forget();
        base.Dispose();
    }

    /// <summary>
    /// Runs frames until FinishAll reports that the pending writes are done; a file read before
    /// that may still hold the older text.
    /// </summary>
    private void Saved() => FramesUntil(LocalFileWriter.FinishAll);

    [Theory]
    [InlineData("""{"m_bgm_volume":55}""", 55, 100, true)] // an older form: what it lacks has its default
    [InlineData("""{"m_bgm_volume":""", 100, 100, true)]
    [InlineData("", 100, 100, true)]
    public void SettingsSurviveOldAndBrokenFiles(string text, int music, int effects, bool course_out)
    {
        // A text of length zero writes no file at all, so that row checks a start without one.
        if (text.Length > 0)
            FileIO.WriteFileString(LocalData.FILENAME, text);
        LocalData.Load();
        LocalData settings = LocalData.GetInstance()!;
        Assert.Equal(
            (music, effects, course_out, int.MaxValue),
            (settings.BgmVolume, settings.SeVolume, settings.IsCourseOutEvent, settings.SeasonBestTime)
        );
        settings.UserCupRaceName = "Ümlaut";
        LocalData.Save();
        // The second save follows while the first may still be pending. After reloading, the name
        // from the first and the volume from the second must both be there.
        settings.SeVolume = 1;
        LocalData.Save(); // the later one must win
        Saved();
        LocalData.Forget();
        LocalData.Load();
        Assert.Equal(("Ümlaut", 1), (LocalData.GetInstance()!.UserCupRaceName, LocalData.GetInstance()!.SeVolume));
    }

    [Fact]
    public void A_new_racer_is_not_reminded_of_the_former_ones_races()
    {
        // Each call builds a new object, which stands for a new run of the game: a reminder can
        // reach it only through what was kept outside the former object.
        static LocalNotification Started()
        {
            var reminders = new LocalNotification();
            reminders.Initialize();
            return reminders;
        }
        LocalData.Create();
        Started().RegisterRace(TimeUtility.GetNowUnixTime() + 1000);
        LocalNotification next_run = Started();
        Assert.Single(next_run.Items);
        // Discarding must reach the kept list as well, or the third run would find the race again.
        next_run.Discard();
        Assert.Empty(Started().Items);
    }

    [Fact]
    public void Settings_that_can_not_be_written_end_the_flow()
    {
        // A folder with the file's name stands in the way, so that every attempt to write the
        // settings fails.
        Directory.CreateDirectory(FileIO.CreateFilePath(LocalData.FILENAME));
        LocalData.Create();
        var waited = System.Diagnostics.Stopwatch.StartNew();
        while (!ExceptionBoardHolder.HasError && waited.Elapsed.TotalMinutes < 2)
            App.RunFrame();
        Assert.Equal(ExceptionBoard.ExceptionType.LocalFileIOError, ExceptionBoardHolder.CurrentException);
        // The error may not be shown at once: more than 1.5 seconds have to pass between the first
        // attempt and the report. The loop above gives up after two minutes.
        Assert.True(waited.Elapsed.TotalSeconds > 1.5);
    }

    [Fact]
    public void Account_is_restored_from_either_copy()
    {
        Assert.True(
            AccountRecord.Save(
                new AccountRecord
                {
                    ID = 42,
                    Password = "open sesame",
                    ContactID = 99,
                }
            )
        );
        string[] copies = Directory.GetFiles(FileIO.CreateFilePath("preferences"), "*", SearchOption.AllDirectories);
        Assert.Equal(2, copies.Length);
        // The password must not be readable in any file of the data folder, not only in the two
        // copies.
        Assert.DoesNotContain(Directory.GetFiles(App.Files.DataFolder, "*", SearchOption.AllDirectories), file =>
            File.ReadAllText(file).Contains("sesame")
        );
        foreach (string copy in copies)
        {
            // With one copy unreadable, all three values have to come from the other. In the
            // second pass that other is the one which Load put back in the first pass.
            File.WriteAllText(copy, "damaged");
            Assert.Equal(
                (42u, "open sesame", 99),
                (AccountRecord.Load().ID, AccountRecord.Load().Password, AccountRecord.Load().ContactID)
            );
            // Saving first makes both copies good again, so that the deletion below is the only
            // damage. The load that follows must then also write the missing file anew.
            AccountRecord.Save(AccountRecord.Load());
            File.Delete(copy);
            Assert.Equal(42u, AccountRecord.Load().ID);
            Assert.True(File.Exists(copy));
        }
        foreach (string key in Directory.GetFiles(App.Files.DataFolder, "installation.key*"))
        {
            byte[] known = File.ReadAllBytes(key);
            // Two kinds of damage: a file cut to its first seven bytes, and one of the full length
            // with every bit turned, such as 0x0F to 0xF0. The second shows that checking the
            // length is not enough. Loading must also repair the file to its exact former bytes.
            foreach (byte[] damaged in (byte[][])[known[..7], [.. known.Select(static b => (byte)~b)]])
            {
                File.WriteAllBytes(key, damaged);
                Assert.Equal(42u, AccountRecord.Load().ID);
                Assert.Equal(known, File.ReadAllBytes(key));
            }
        }
        AccountRecord.Clear();
        Assert.False(AccountRecord.Exists());
        Assert.Equal(0u, AccountRecord.Load().ID);
    }

    [Fact]
    public void Every_server_has_its_own_account_and_notes()
    {
        AccountRecord.Save(new AccountRecord { ID = 42, Password = "here" });
        LocalData.Create();
        LocalData.GetInstance()!.BgmVolume = 55;
        LocalData.GetInstance()!.SeasonBestTime = 9000;
        LocalData.GetInstance()!.FlagShowImportantNotice = true;
        LocalData.Save();
        Saved();
        // From here on another server is in use. The volume and the notice flag belong to the
        // device and go along, while the best time belongs to the server and falls back to
        // int.MaxValue.
        AccountRecord.SetServer("http://far.example:80/", find_lost: null);
        LocalData.Forget();
        LocalData.Load();
        Assert.Equal((55, int.MaxValue), (LocalData.GetInstance()!.BgmVolume, LocalData.GetInstance()!.SeasonBestTime));
        Assert.True(LocalData.GetInstance()!.FlagShowImportantNotice);
        Assert.Equal(42u, AccountRecord.Load().ID); // it may be from there
        // Beginning anew hides the account only for the server in use: after the return to the
        // first one below, account 42 is still there.
        AccountRecord.BeginAnew();
        Assert.False(AccountRecord.Exists());
        AccountRecord.Save(new AccountRecord { ID = 7, Password = "there" });
        Assert.Equal(7u, AccountRecord.Load().ID);
        AccountRecord.SetServer(address: "", find_lost: null);
        Assert.Equal(42u, AccountRecord.Load().ID);
        LocalData.Load();
        Assert.Equal(9000, LocalData.GetInstance()!.SeasonBestTime);

        // What is lost or can't be read any more, the server beside the game gives back, but not what was cleared.
        foreach (string key in Directory.GetFiles(App.Files.DataFolder, "installation.key*"))
            File.Delete(key);
        // Without the key files the saved account can't be read, so find_lost is asked for it. The
        // different passwords "anew" and "back" show which call supplied the record.
        AccountRecord.SetServer(address: "", static () => new AccountRecord { ID = 42, Password = "anew" });
        Assert.Equal("anew", AccountRecord.Load().Password);
        Directory.Delete(FileIO.CreateFilePath("preferences"), recursive: true);
        AccountRecord.SetServer(address: "", static () => new AccountRecord { ID = 42, Password = "back" });
        Assert.Equal("back", AccountRecord.Load().Password);
        AccountRecord.Clear();
        Assert.Equal(0u, AccountRecord.Load().ID);
    }

    [Fact]
    public void A_save_stays_in_the_file_of_its_time()
    {
        string name = "here";
        // The path comes from a function that reads the variable, so its result changes with name.
        // The writer has to ask for it at the time of Save; asking only when the file is written
        // would put "1" into "there".
        var writer = new LocalFileWriter(() => FileIO.CreateFilePath(name));
        writer.Save("1");
        name = "there";
        writer.Save("2");
        writer.Save("3");
        Saved();
        Assert.Equal(("1", "3"), (FileIO.ReadFileString("here"), FileIO.ReadFileString("there")));
    }

    [Fact]
    public void Caches_return_after_a_restart()
    {
        CacheDataHolder.UserName.UserName = "Mira";
        CacheDataHolder.UserName.Save();
        CacheDataHolder.ChatConfirmed.SetConfirmed(ChatType.Team, 5, ChatTabType.Topics, 100, duration_end: -1);
        CacheDataHolder.ChatConfirmed.Save();
        Saved();
        FileIO.WriteFileString("185b4c81874a77f4196dd37be267e8e5", "no JSON"); // lies elsewhere: must not matter
        File.WriteAllText(FileIO.CreateTempPath("f559ad25482b54a4d902fb9e421aa571"), "damaged");
        // Stands for the restart: the held caches are dropped, so what is read below must come
        // from files. Loading is a routine that runs over several frames and has to be over before
        // the checks.
        DataAsset.ReleaseAll();
        Routine loading = App.Routines.Start(CacheDataHolder.Stock.Load());
        FramesUntil(() => loading.IsOver);
        Assert.Equal("Mira", CacheDataHolder.UserName.UserName);
        Assert.Empty(CacheDataHolder.Reminder.Data);
        // What was confirmed at 100 does not count for 101, nor for another id.
        Assert.False(CacheDataHolder.ChatConfirmed.IsConfirmed(ChatType.Team, 5, ChatTabType.Topics, 101));
        Assert.False(CacheDataHolder.ChatConfirmed.IsConfirmed(ChatType.Team, 6, ChatTabType.Topics, 101));
    }

    [Fact]
    public void Oldest_best_machine_gives_way()
    {
        CacheDataBestMachine best = CacheDataHolder.BestMachine;
        // Each course is recorded one second after the former, which makes course 1 the oldest of
        // a full list of 100.
        for (int course = 1; course <= 100; course++)
        {
            TimeUtility.SetBaseUnixTime(1_800_000_000 + course);
            best.Record(course, [new PartsPresetData { instanceItemId = course, positionId = 1 }], 60_000);
        }
        // Touching makes course 1 the newest, so course 2 is now the oldest and must give way to
        // course 101. Without this line course 1 would go.
        best.Touch(1);
        best.Record(101, [], 1);
        Assert.Equal(100, best.BestMachineSettingCount);
        Assert.Null(best.GetBestMachineSettingDescription(2));
        Saved();
        // The parts are read by a request that completes in a later frame; Setting is looked at
        // only after that.
        BestMachineSettingRequest request = best.GetBestMachineSetting(1)!;
        FramesUntil(() => request.IsCompleted);
        Assert.Equal(1, request.Setting!.m_machine_setting_parts_list.Single().instanceItemId);
        best.DiscardAll();
        Saved();
        // GetFiles throws if the folder is gone, so the folder has to remain, without files.
        Assert.Empty(Directory.GetFiles(FileIO.CreateFilePath("d50ef8db5e8f1c842b75012a0d10ae2f")));
        // The base time is static and would otherwise stay moved for later tests.
        TimeUtility.SetBaseUnixTime(0);
    }

    [Fact]
    public void Challenge_begins_anew_with_other_stations()
    {
        CacheDataUgcChallenge cache = CacheDataHolder.UgcChallenge;
        static List<UgcChallengeSymbol> Stations(params int[] ids) => [.. ids.Select(id => new UgcChallengeSymbol { symbolId = id })];
        cache.RecordChallengeInfo(3, new UgcChallenge(), Stations(1, 2));
        cache.RecordCompletedReward(1);
        cache.RecordCompletedReward(2);
        // Both stations are completed, but all rewards count as acquired only once the won reward
        // is recorded too.
        Assert.False(cache.IsAcquiredAllReward());
        cache.RecordAcquiredWonReward();
        Assert.True(cache.IsAcquiredAllReward() && cache.IsCompletedStation(2));
        cache.RecordChallengeInfo(2, new UgcChallenge(), Stations(3)); // after a reset the first round still counts
        Assert.True(cache.IsCompletedStation(1));
        // Unlike the call with 2 before it, this one empties the record: station 1 counts as open
        // again, although it is among the new stations.
        cache.RecordChallengeInfo(3, new UgcChallenge(), Stations(2, 1));
        Assert.False(cache.IsCompletedStation(1) || cache.IsAcquiredAllReward());
    }

    /// <summary>
    /// Both days belong to the period. If the first day comes later in the year than the last, the
    /// period runs over New Year: from 12-24 to 01-06 contains 01-06 but neither 01-07 nor 12-23.
    /// </summary>
    [Theory]
    [InlineData("12-23", "12-24", "01-06", false)]
    [InlineData("12-24", "12-24", "01-06", true)]
    [InlineData("01-06", "12-24", "01-06", true)]
    [InlineData("01-07", "12-24", "01-06", false)]
    [InlineData("06-30", "05-01", "06-30", true)]
    [InlineData("12-24", "05-01", "06-30", false)]
    public void Other_icon_comes_back_each_year(string day, string first, string last, bool is_shown)
    {
        ChangeIconPeriodData period = new GameObject("period").AddComponent<ChangeIconPeriodData>();
        (period.m_first_day, period.m_last_day) = (first, last);
        Assert.All([2026, 2027, 2031], year => Assert.Equal(is_shown, period.Contains(DateTime.Parse($"{year}-{day} 12:00"))));
    }
}
