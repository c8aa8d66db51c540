using System.Runtime.CompilerServices;

namespace Quenza.Qdk.Services.Common;

/// <summary>Creates IDs for jobs whose lines contain none. An ID is valid as long as the job's object exists.</summary>
internal static class PassingStamps
{
    private static readonly ConditionalWeakTable<object, string> Uuids = [];

    public static JobStamp Of(object job, out bool isNew)
    {
        isNew = !Uuids.TryGetValue(job, out var uuid);
        return new JobStamp(uuid ?? Uuids.GetValue(job, static _ => Guid.NewGuid().ToString()), 0) { IsPassing = true };
    }
}
