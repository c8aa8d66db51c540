using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk.Pallix;

namespace Vrelworks.Orchado;

/// <summary>Fetches the policies that apply to the player from the backend.</summary>
internal sealed class PolicySettings
{
    public async Task<PallixAssignments?> Fetch()
    {
        var prefetchService = ServiceLocator.Instance.GetService<IPallixPrefetchService>();
        var fetchCompletion = new TaskCompletionSource();

        // The callback is registered first, because Fetch calls it synchronously if no player can be signed in.
        prefetchService.WhenFetched(fetchCompletion.SetResult, ignoreCache: true);
        if (!prefetchService.InProgress)
        {
            prefetchService.Fetch();
        }

        await fetchCompletion.Task;
        return prefetchService.Assignments;
    }
}
