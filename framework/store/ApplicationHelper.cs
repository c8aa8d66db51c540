using Nexo;

namespace Vrelworks.Framework.Services.IAP;

/// <summary>What the store asks of the application around it.</summary>
public interface IApplicationHelper
{
    NetworkKind InternetReachability { get; }
}

public class ApplicationHelper : IApplicationHelper
{
    public NetworkKind InternetReachability => Reachability.Current;
}
