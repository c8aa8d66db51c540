namespace System.Runtime.CompilerServices;

/// <summary>Records need this class, and the old library that compilers load does not have it.</summary>
internal static class IsExternalInit;
