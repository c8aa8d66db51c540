using System.Runtime.CompilerServices;

namespace Quenza.Qdk.Services.Common;

/// <summary>Creates temporary IDs for jobs that are stored without an ID. An ID is valid for as long as the job object exists.</summary>
internal static class TemporaryJobIds
{
    private static readonly ConditionalWeakTable<object, string> Uuids = [];

    public static JobId GetOrCreate(object job, out bool isNew)
    {
        isNew = !Uuids.TryGetValue(job, out var uuid);
        return new JobId(uuid ?? Uuids.GetValue(job, static _ => Guid.NewGuid().ToString()), 0) { IsTemporary = true };
    }
}
