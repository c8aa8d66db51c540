namespace System.Runtime.CompilerServices;

/// <summary>Required by records, but missing in .NET Standard 2.0, for which source generators are built.</summary>
internal static class IsExternalInit;
