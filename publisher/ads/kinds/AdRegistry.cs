namespace Quenza.Ads;

/// <summary>Stores the ads of one type, such as interstitial ads, keyed by slot.</summary>
/// <param name="create">Creates the ad for a slot and subscribes to its events.</param>
internal sealed class AdRegistry<TAd>(Func<string, TAd> create)
    where TAd : class, IDisposable
{
    private readonly Dictionary<string, TAd> _ads = new(StringComparer.Ordinal);

    public bool Contains(string slot) => _ads.ContainsKey(slot);

    public TAd? Find(string slot) => _ads.GetValueOrDefault(slot);

    public void CreateIfMissing(string slot)
    {
        if (!Contains(slot))
        {
            _ads.Add(slot, create(slot));
        }
    }

    /// <summary>Removes the ad of a slot, then disposes the ad.</summary>
    public void Destroy(string slot)
    {
        if (_ads.Remove(slot, out var ad))
        {
            ad.Dispose();
        }
    }
}
