using Nexo;

namespace Vrelworks.Framework.Services.QWebStore;

/// <summary>A deep link that the game has received, or that a developer has simulated.</summary>
public class DeepLinkUrlWrapper(string url, bool isSimulation)
{
    public string Url => url;

    public bool IsSimulation => isSimulation;

    public override string ToString() => $"PendingDeepLinkWrapper(Url={SecretMask.MaskUrl(Url)}, IsSimulation={IsSimulation})";
}
