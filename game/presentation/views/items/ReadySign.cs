using Nexo;

namespace Vrelworks.Orchado;

/// <summary>Can be touched where products float that are ready.</summary>
internal sealed class ReadySign : Component;
