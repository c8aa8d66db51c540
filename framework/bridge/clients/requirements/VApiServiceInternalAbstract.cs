namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Base class of clients that send requests to the studio's servers on behalf of the player.</summary>
public abstract class VApiServiceInternalAbstract : QApiServiceInternalAbstract;
