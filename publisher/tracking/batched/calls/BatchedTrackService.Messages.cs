/*
 * Records messages, clicks on them and social actions between players. Where a method has two
 * overloads, the shorter one adds a null list of player IDs and calls the longer one, so that only
 * the longer one creates a call. A success result means that the call was valid and was handed to
 * the queue, not that the server has it.
 */
using Quenza.Core.Util;
using Quenza.Qdk.Services.Common;

namespace Quenza.Qdk.Durezazi.Duvaz;

/// <content>Logs messages and other interactions between players.</content>
public partial class BatchedTrackService
{
    /// <summary>
    /// Naming toPidList makes the compiler choose the five-parameter overload; without that
    /// argument the method would call itself.
    /// </summary>
    public override Task<Result> LogMessageSendKey(string? sendKey, string? status, Qid[]? toQidList, DateTime? clientDeviceTs) =>
        LogMessageSendKey(sendKey, status, toQidList, clientDeviceTs, toPidList: null);

    public override Task<Result> LogMessageSendKey(
        string? sendKey,
        string? status,
        Qid[]? toQidList,
        DateTime? clientDeviceTs,
        Pid[]? toPidList) => AddCall(
            "LogMessageSendKey called.",
            factory => factory.CreateMessageSendKeyTrack(sendKey, status, toQidList, clientDeviceTs, toPidList),
            formatArguments: () => $"{sendKey}{status}{toQidList}{clientDeviceTs}{toPidList}");

    /// <summary>
    /// The three click types are neighbours of the same type, so a swapped pair would compile. Keep
    /// their order the same in the parameters and the factory call.
    /// </summary>
    public override Task<Result> LogMessageClickSendKey(
        string? sendKey,
        string? clickType1,
        string? clickType2,
        string? clickType3,
        Snid? sendPrimarySnid,
        Qid? sendPrimaryQid,
        DateTime? clientDeviceTs) => AddCall(
            "LogMessageClickSendKey called.",
            factory => factory.CreateMessageClickSendKeyTrack(
                sendKey, clickType1, clickType2, clickType3, sendPrimarySnid, sendPrimaryQid, clientDeviceTs),
            formatArguments: () => $"{sendKey}{clickType1}{clickType2}{clickType3}{sendPrimarySnid}{sendPrimaryQid}{clientDeviceTs}");

    public override Task<Result> LogSocial(
        string? action,
        Qid[]? targetQidList,
        Taxonomy? taxonomy,
        string? actionObject,
        int? amount,
        string? attribute1,
        bool? sampleByUser,
        double? sampleRate,
        ClientId? targetClientId,
        int? targetGameId,
        Snid? targetSnid,
        DateTime? clientDeviceTs) =>
        LogSocial(
            action, targetQidList, taxonomy, actionObject, amount, attribute1, sampleByUser, sampleRate, targetClientId, targetGameId,
            targetSnid, clientDeviceTs, targetPlayerIds: null);

    /// <summary>
    /// The compiler merges the two interpolated strings into one handler, so all 13 arguments form
    /// one list. This works only while both operands are interpolated strings. The handler accepts
    /// no literal text, so separators between the braces would not compile.
    /// </summary>
    public override Task<Result> LogSocial(
        string? action,
        Qid[]? targetQidList,
        Taxonomy? taxonomy,
        string? actionObject,
        int? amount,
        string? attribute1,
        bool? sampleByUser,
        double? sampleRate,
        ClientId? targetClientId,
        int? targetGameId,
        Snid? targetSnid,
        DateTime? clientDeviceTs,
        Pid[]? targetPlayerIds) => AddCall(
            "LogSocial called.",
            factory => factory.CreateSocialTrack(
                action, targetQidList, taxonomy, actionObject, amount, attribute1, sampleByUser, sampleRate, targetClientId, targetGameId,
                targetSnid, clientDeviceTs, targetPlayerIds),
            formatArguments: () =>
                $"{action}{targetQidList}{taxonomy}{actionObject}{amount}{attribute1}{sampleByUser}{sampleRate}{targetClientId}"
                + $"{targetGameId}{targetSnid}{clientDeviceTs}{targetPlayerIds}");
}
