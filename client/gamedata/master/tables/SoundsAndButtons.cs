/*
 * Looks up background music, buttons, button locks and home information by id, with one class per
 * table on top of MasterDataBaseImpl.
 */
using Tavrin.Protocol.Master;

namespace Tavrin.Client.GameData;

public sealed class MasterDataBgm : MasterDataBaseImpl<BgmMaster>
{
    public BgmMaster? GetData(int id) => First(id, static (row, key) => row.bgmId == key);

    /// <summary>
    /// The type is compared with the flag column as a whole, not bit by bit: asking for 1 doesn't
    /// find a row whose flag is 3.
    /// </summary>
    public Enumerable<int, FlagMatcher> EnumerateItems(int type) => new(Body, type);

    public readonly struct FlagMatcher : IMatcher<int>
    {
        public bool IsMatched(in BgmMaster data, int key) => data.flag == key;
    }
}

public sealed class MasterDataButton : MasterDataBaseImpl<ButtonMaster>
{
    public ButtonMaster? GetButtonData(int button_id) => First(button_id, static (row, key) => row.buttonId == key);
}

public sealed class MasterDataButtonLock : MasterDataBaseImpl<ButtonLockMaster>
{
    /// <summary>
    /// Takes the id of the button, the same key as GetButtonData.
    /// </summary>
    public ButtonLockMaster? GetButtonLock(int id) => First(id, static (row, key) => row.buttonId == key);
}

public sealed class MasterDataHomeInformation : MasterDataBaseImpl<HomeInformationMaster>
{
    public HomeInformationMaster? GetData(int id) => First(id, static (row, key) => row.homeInformationId == key);
}
