namespace Vrelworks.Framework.Services.Qdk;

/// <summary>The base of clients that speak to the studio's own servers in a player's name.</summary>
public abstract class VApiServiceInternalAbstract : QApiServiceInternalAbstract;
