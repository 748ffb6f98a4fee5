/*
 * Keeps one SaveDataType in memory and moves it to and from a JSON file. Data makes it on first
 * use; Load fills that same object, and Save writes what it holds at the moment.
 */
using Tavrin.Protocol;

namespace Tavrin.Client.Shell;

/// <summary>Settings of development, in a file of their own.</summary>
public static class DebugSaveData
{
    private const string FILENAME = "DebugSaveData.dat";

    public sealed class SaveDataType
    {
        public string JsonUrl = "";
        public int TutorialSkipLevel = -1;
        public int RacePracticeMachineSlot;
        public int RacePracticeCourseType;
        public List<bool> RacePracticeFilterLane = [];
        public string RacePractiveFilterCourseName = "";
        public int RacePracticeLane;
    }

    private static SaveDataType? s_data;

    public static SaveDataType Data => s_data ??= new SaveDataType();

    /// <summary>Somebody has read or set something.</summary>
    public static bool IsLoaded() => s_data is not null;

    /// <summary>
    /// Goes through Data, so saving before anything was loaded writes the defaults.
    /// </summary>
    public static void Save() => FileIO.WriteFileString(FILENAME, Json.Write(Data));

    public static void Load()
    {
        try
        {
            Json.Overwrite(FileIO.ReadFileString(FILENAME), Data);
        }
        catch (System.Text.Json.JsonException)
        {
            // Text that can't be read as JSON gives fresh defaults, in place of an object that may
            // be half filled. This is a new object: a reference taken from Data earlier no longer
            // sees the settings. Other exceptions reach the caller.
            s_data = new SaveDataType();
        }
    }
}
