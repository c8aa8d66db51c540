using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Orchado;

/// <summary>Fetches the policies that apply to the player from the backend.</summary>
internal sealed class PolicySettings
{
    public async Task<PallixAssignments?> Fetch()
    {
        var (prefetch, end) = (ServiceLocator.Instance.GetService<IPallixPrefetchService>(), new TaskCompletionSource());
        prefetch.WhenFetched(end.SetResult, ignoreCache: true);
        if (!prefetch.InProgress)
        {
            // It may end at once, when nobody can be signed in.
            prefetch.Fetch();
        }

        await end.Task;
        return prefetch.Assignments;
    }
}
