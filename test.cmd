@echo off
rem Runs the check of the content and every test. "test NAME" runs one class of tests.
setlocal
cd /d "%~dp0" || exit /b 1
set DOTNET_CLI_TELEMETRY_OPTOUT=1
set DOTNET_NOLOGO=1
dotnet build Tavrin.slnx -c Release -v q --nologo -clp:ErrorsOnly || exit /b 1
dotnet content\builder\bin\Release\net10.0\Tavrin.Content.dll build || exit /b 1
if not "%~1"=="" (dotnet test --solution Tavrin.slnx -c Release --no-build --filter-class "*.%~1" --ignore-exit-code 8 & exit /b)
dotnet game\bin\Release\net10.0\Tavrin.Game.dll --check || exit /b 1
dotnet test --solution Tavrin.slnx -c Release --no-build
