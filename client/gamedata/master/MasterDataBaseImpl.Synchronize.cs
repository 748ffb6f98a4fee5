/*
 * Lets one table ask the server for the ids it already holds and hands the rows of its own type to
 * Parse, which puts them in place some time after the answer.
 */
using Tavrin.Protocol;
using Tavrin.Protocol.Commands;
using Tavrin.Protocol.Records;

namespace Tavrin.Client.GameData;

// A table can also fetch itself. The synchronisation of all tables doesn't need this.
public abstract partial class MasterDataBaseImpl<Data>
{
    private MasterDataCall? m_sync_request;
    private ResponseHeader? m_header;

    public override bool IsSynchronizing() => m_sync_request is { IsComplete: false };

    /// <summary>
    /// The flag is set when a Parse ends, even a failed one, and not when the answer arrives.
    /// </summary>
    public override bool IsSynchronized() => !IsSynchronizing() && m_is_synchronized;

    public override long GetLastSyncDate() => m_header?.date ?? 0;

    public override void Synchronize()
    {
        MasterDataCall call = m_sync_request = MasterDataCall.Send(
            Api.ParameterMaster,
            new ApiTavrinRequestParameterMaster { idList = MASTER_DATA_ID ?? [] },
            download_url: ""
        );
        call.Succeeded += response =>
        {
            m_header = response.responseHeader;
            // A known id keeps the version it had; a new one gets 0.
            foreach (Master master in ((ApiTavrinResponseParameterMaster)response).masterList.Where(master => master.type == GetDataType()))
                Parse(master.id, GetVersion(master.id), master.response);
        };
    }
}
