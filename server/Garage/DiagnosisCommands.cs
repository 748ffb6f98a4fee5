/*
 * Measures machines and keeps the results in numbered slots for each user. Diagnose takes the fee,
 * lets Diagnosis work out the values and the advice, and saves everything as one DiagnosisDocument
 * in the slot Latest. Keep copies a stored result into one of the higher slots under a new name.
 * List and Show answer from the stored documents alone and measure nothing again, so they show the
 * machine as it was then, whatever has been changed in the garage since.
 */
using Tavrin.Protocol.Machines;

namespace Tavrin.Server.Garage;

/// <summary>A machine as it was when it was measured. Id is the slot: 1 is the latest, 2 to 6 are kept.</summary>
public sealed class DiagnosisDocument : Document
{
    public string Name { get; set; } = "";
    /// <summary>
    /// Set from request.Now when measuring, and carried over by Keep, so a kept copy shows when the
    /// machine was measured and not when it was saved. List narrows it to uint.
    /// </summary>
    public long At { get; set; }
    public Machine Machine { get; set; } = new();
    public List<DiagnoseParameter> Basics { get; set; } = [];
    public List<DiagnoseParameter> Details { get; set; } = [];
    public List<string> Advice { get; set; } = [];
    public List<CustomizeInstance> Customizes { get; set; } = [];
    public int OverLimit { get; set; }
}

/// <summary>The laboratory.</summary>
public sealed class DiagnosisCommands : CommandGroup
{
    private const int Latest = Definitions.Diagnose.BEFORE_DIAGNOSE_RESULT_SLOT;
    private const int LongestName = 20;

    [Command("diagnose/diagnoseMachine")]
    public ApiTavrinResponseDiagnoseDiagnoseMachine Diagnose(Request request, ApiTavrinRequestDiagnoseDiagnoseMachine body)
    {
        Machines machines = request.Service<Machines>();
        MachineDocument document = machines.Get(body.machineId);
        Machine machine = machines.Record(document);
        // Stands before the payment, so a machine that lacks required parts is refused without
        // costing anything.
        request.Require(
            MachinePositionRules.HasRequirePartsSetting(machine.machinePartsSettingList),
            ErrorCode.GAME_RACE_NOT_ENOUGH_MACHINE_CONDITION
        );
        request.Ledger.Pay(Definitions.Diagnose.DIAGNOSE_CONSUME_ITEM_ID, Definitions.Diagnose.DIAGNOSE_CONSUME_ITEM_QUANTITY);
        // One set of values feeds both the basic chart and the details, so the two agree with each
        // other.
        List<MachineValue> values = machines.Values(document);
        // Has to run before the advice is made: Advice needs the reason, which is 0 after a whole
        // run, and picks its word from these same details.
        List<DiagnoseParameter> details = Diagnosis.Details(values, out int reason);
        // The Id is fixed, so each measurement takes the place of the one before it; a result
        // lasts longer only if Keep copies it to another slot.
        DiagnosisDocument diagnosis = new()
        {
            Owner = request.UserId,
            Id = Latest,
            Name = machine.name,
            At = request.Now,
            Machine = machine,
            Basics = Diagnosis.Basics(values),
            Details = details,
            Advice = Diagnosis.Advice(details, reason),
            Customizes = machines.Customizes(document),
            OverLimit = machines.OverLimit(document),
        };
        request.Store.Save(diagnosis);
        request.Happenings.Raise("diagnosed");
        return new ApiTavrinResponseDiagnoseDiagnoseMachine
        {
            machine = diagnosis.Machine,
            basicChart = diagnosis.Basics,
            detailData = diagnosis.Details,
            adviceMessageList = [new NpcMessage { textIdList = diagnosis.Advice }],
            customizeInstanceList = diagnosis.Customizes,
            styleLevelOverLimitCount = diagnosis.OverLimit,
        };
    }

    /// <summary>
    /// Lists the latest result along with the kept ones, as nothing filters by slot. A slot that
    /// was never filled has no document and so no entry, which means the list can have gaps in its
    /// numbers.
    /// </summary>
    [Command("diagnose/userDiagnoseHistoryList", Reads = true)]
    public ApiTavrinResponseDiagnoseUserDiagnoseHistoryList List(Request request) =>
        new()
        {
            diagnoseHistorySlotList =
            [
                .. request
                    .Store.All<DiagnosisDocument>(request.UserId)
                    .Select(diagnosis => new DiagnoseHistorySlotData
                    {
                        diagnoseHistorySlot = (int)diagnosis.Id,
                        diagnoseName = diagnosis.Name,
                        diagnoseTime = (uint)diagnosis.At,
                    }),
            ],
        };

    [Command("diagnose/userDiagnoseHistory", Reads = true)]
    public ApiTavrinResponseDiagnoseUserDiagnoseHistory Show(Request request, ApiTavrinRequestDiagnoseUserDiagnoseHistory body)
    {
        // A slot without a result ends here with a refusal, so the answer below is built only from
        // a stored document.
        DiagnosisDocument diagnosis = Get(request, body.diagnoseHistorySlot);
        return new ApiTavrinResponseDiagnoseUserDiagnoseHistory
        {
            machine = diagnosis.Machine,
            basicChart = diagnosis.Basics,
            detailData = diagnosis.Details,
            adviceMessageList = [new NpcMessage { textIdList = diagnosis.Advice }],
            customizeInstanceList = diagnosis.Customizes,
            styleLevelOverLimitCount = diagnosis.OverLimit,
        };
    }

    /// <summary>Copies the latest result into a slot; the same slot twice only renames it.</summary>
    [Command("diagnose/saveDiagnoseHistory")]
    public ApiTavrinResponseDiagnoseSaveDiagnoseHistory Keep(Request request, ApiTavrinRequestDiagnoseSaveDiagnoseHistory body)
    {
        // Length counts UTF-16 units, so a character outside the basic plane, such as many emoji,
        // uses up two of the twenty.
        request.Require(body.slotName.Length <= LongestName, ErrorCode.GAME_DIAGNOSE_SLOT_NAME_LENGTH_ERROR);
        request.Require(Texts.IsName(body.slotName), ErrorCode.GAME_DIAGNOSE_SLOT_NAME_ERROR);
        // The lower bound is exclusive, so a user can't write into the slot of the latest result,
        // which belongs to Diagnose.
        request.Require(
            body.saveDiagnoseHistorySlot is > Latest and <= Definitions.Diagnose.DIAGNOSE_SLOT_MAX,
            ErrorCode.GAME_DIAGNOSE_SLOT_OVERWRITE
        );
        // The source may be any filled slot, not just the latest: copying 3 to 5 works as well as
        // 1 to 5. An empty source is refused before anything is written.
        DiagnosisDocument source = Get(request, body.diagnoseHistorySlot);
        // Builds a new document instead of changing the source, because Id decides the slot and
        // the source has to stay where it is. A field added to DiagnosisDocument must be copied
        // here too, or kept results lose it.
        request.Store.Save(
            new DiagnosisDocument
            {
                Owner = request.UserId,
                Id = body.saveDiagnoseHistorySlot,
                Name = body.slotName,
                At = source.At,
                Machine = source.Machine,
                Basics = source.Basics,
                Details = source.Details,
                Advice = source.Advice,
                Customizes = source.Customizes,
                OverLimit = source.OverLimit,
            }
        );
        return new ApiTavrinResponseDiagnoseSaveDiagnoseHistory();
    }

    /// <summary>
    /// Searches only under the caller's own id, so a slot number can't reach another user's
    /// results. Show and Keep both report an empty slot with this one error code.
    /// </summary>
    private static DiagnosisDocument Get(Request request, int slot) =>
        request.Store.Find<DiagnosisDocument>(request.UserId, slot) ?? throw new Refusal(ErrorCode.GAME_DIAGNOSE_SLOT_OVERWRITE);
}
