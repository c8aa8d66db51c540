using Vrelworks.Framework.Core.Services.Base;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Owns the publisher's SDK in the running game.</summary>
public interface IQdkService : IService
{
    /// <summary>The publisher's services; none before the service has started, and where they could not be built.</summary>
    Quenza.Core.Qdk? Qdk { get; }
}
